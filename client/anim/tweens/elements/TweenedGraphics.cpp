#include "client/anim/tweens/elements/TweenedGraphics.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Graphic.h"

std::vector<Ref<Graphic>> TweenedGraphics::Find(const SceneObject& object, bool includeChildren) {
    const ClassInfo& type = Class<Graphic>::Info();
    std::vector<Ref<Graphic>> graphics;
    for (Component* component : includeChildren ? object.GetComponentsInChildren(type) : object.GetComponents(type))
        graphics.emplace_back(static_cast<Graphic*>(component));
    return graphics;
}
