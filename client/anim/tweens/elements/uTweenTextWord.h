#pragma once

#include "client/anim/tweens/uTween.h"

#include <string>

class Text;

// Shows a text in its label, letter by letter. The values of from and to count UTF-16 code units.
class uTweenTextWord : public uTween<float> {
public:
    std::string ShowWord;  // the whole text

    static uTweenTextWord* Begin(Text& label, float from, float to, float duration, float delay);

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenTextWord> s_Class;
};
