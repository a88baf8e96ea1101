#pragma once

#include "client/anim/tweens/uTween.h"

#include <string>

class Text;

// Lets its label show a text bit by bit. What it goes from and to are numbers of 16-bit units.
class uTweenTextWord : public uTween<float> {
public:
    std::string ShowWord;  // the whole text

    static uTweenTextWord* Begin(Text& label, float from, float to, float duration, float delay);

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenTextWord> s_Class;
};
