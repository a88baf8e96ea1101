/*
 * Ties the fields of the component and of its list entries to saved names. An entry registers no
 * base class: it is plain data inside the component.
 */
#include "client/ui/panels/UIExport.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

const Class<UIExport::ExportInfo> UIExport::ExportInfo::s_Class("UIExport.ExportInfo", [](Builder<ExportInfo>& c) {
    c.Saved("obj", &ExportInfo::obj);
    c.Saved("name", &ExportInfo::name);
    c.Saved("type", &ExportInfo::type);
});

const Class<UIExport> UIExport::s_Class("UIExport", [](Builder<UIExport>& c) {
    c.Base<Behaviour>();
    c.Saved("exportGameobject", &UIExport::exportGameobject);
    c.Saved("exportPath", &UIExport::exportPath);
});
