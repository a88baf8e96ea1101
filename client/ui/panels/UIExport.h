#pragma once

#include "engine/object/Behaviour.h"

#include <string>
#include <vector>

// A list of a screen's objects, for the tools of those who make the screen. The game never uses it.
class UIExport final : public Behaviour {
public:
    struct ExportInfo {
        Ref<SceneObject> obj;
        std::string name;
        std::string type;

    private:
        static const Class<ExportInfo> s_Class;
    };

    std::vector<ExportInfo> exportGameobject;
    std::string exportPath;

private:
    static const Class<UIExport> s_Class;
};
