#pragma once

#include "engine/object/Behaviour.h"
#include "engine/physics/TriggerHandlers.h"

template <class T> class Class;

// Makes an endless ground of two planes with the tags "Plane_1" and "Plane_2", each 100 units long along z. Each plane needs a child
// with a trigger and a BgTrigger. When an object with the tag "Player" enters the trigger of one plane, the other plane is moved 100 units
// ahead of that plane.
class BgTrigger final : public Behaviour, public TriggerEnterHandler {
public:
    void OnTriggerEnter(Collider& other) override;

private:
    static const Class<BgTrigger> s_Class;

    Ref<SceneObject> m_OtherPlane;
};
