/*
 * Registers a component that holds a single reference, published under the name "highlight_obj".
 */
#include "client/looks/HighLightHelper.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

const Class<HighLightHelper> HighLightHelper::s_Class("HighLightHelper", [](Builder<HighLightHelper>& c) {
    c.Base<Behaviour>();
    c.Field("highlight_obj", &HighLightHelper::highlight_obj);
});
