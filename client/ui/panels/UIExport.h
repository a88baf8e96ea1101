#pragma once

#include "engine/object/Behaviour.h"

#include <string>
#include <vector>

// Parts of a screen that its makers list for their own tools. The game doesn't look at it.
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
