#pragma once

#include "client/anim/tweens/uTween.h"

class Text;

// Shows a number in the Text on its object, and counts it up or down.
class uTweenText : public uTween<float> {
public:
    int digits = 0;  // behind the point, 0 to 15; zeros at the end are left out

    static uTweenText* Begin(Text& label, float from, float to, float duration, float delay);

    Text* CacheText() const;  // the Text on the tween's object

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenText> s_Class;
};
