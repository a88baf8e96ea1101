#pragma once

#include "client/anim/tweens/uTween.h"
#include "engine/ui/RectTransform.h"

// Changes the size delta of its RectTransform. Setting the value doesn't change the rectangle: only the tween's steps do.
class uTweenRect : public uTween<Vector2> {
public:
    static uTweenRect* Begin(RectTransform& rect, const Vector2& from, const Vector2& to, float duration, float delay);

    // The RectTransform of the tween's object.
    RectTransform* CacheRectTransform() const { return RectTransform::Of(&GetTransform()); }

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenRect> s_Class;
};
