#pragma once

#include "engine/object/Behaviour.h"
#include "engine/ui/RectTransform.h"

template <class T> class Class;

// Keeps its rectangle in the proportions of another size. It looks each time when it is switched on, not while it is.
class RectFixedScale final : public Behaviour {
public:
    void OnCreated() override;
    void OnEnabled() override { FitSize(); }
    void OnStarted() override { FitSize(); }  // a panel gets its place only after it was made

private:
    static const Class<RectFixedScale> s_Class;

    void FitSize();

    Vector2 StandSize;
    bool BaseOnWidth = true;
    Ref<RectTransform> m_Rect;
};
