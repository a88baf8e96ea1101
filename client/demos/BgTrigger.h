#pragma once

#include "engine/object/Behaviour.h"
#include "engine/physics/TriggerHandlers.h"

template <class T> class Class;

// On the trigger of one of two planes that make an endless ground: when the player enters it, the other plane goes ahead.
class BgTrigger final : public Behaviour, public TriggerEnterHandler {
public:
    void OnTriggerEnter(Collider& other) override;

private:
    static const Class<BgTrigger> s_Class;

    Ref<SceneObject> m_OtherPlane;
};
