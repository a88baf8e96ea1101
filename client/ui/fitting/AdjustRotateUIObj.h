#pragma once

#include "engine/object/Behaviour.h"
#include "engine/ui/RectTransform.h"

#include <vector>

template <class T> class Class;

// For panels with elements that are turned by 90 degrees: when the panel gets another size, the height of some follows its width, and
// the width of others its height. Anchors can't do that. The panel's size is its SizeDelta here, so its own anchors mustn't stretch it.
class AdjustRotateUIObj final : public Behaviour {
public:
    void OnCreated() override;
    void OnFrame() override;

private:
    static const Class<AdjustRotateUIObj> s_Class;

    // A turned element.
    struct UIRotateObj {
        Ref<RectTransform> uiRt;
        Vector2 initSize;

        static const Class<UIRotateObj> s_Class;
    };

    void FollowWidth();
    void FollowHeight();

    Vector2 lastPanelSize;
    std::vector<UIRotateObj> horObjs, verObjs;
    Ref<RectTransform> panelRect;
};
