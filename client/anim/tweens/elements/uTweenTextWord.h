#pragma once

#include "client/anim/tweens/uTween.h"

#include <string>

class Text;

// Shows a text in the Text on its object, letter by letter. The number of letters that are seen goes from `from` to `to`, so `to` has to
// be the text's length. Letters are counted as UTF-16 code units: most emoji have two.
class uTweenTextWord : public uTween<float> {
public:
    std::string ShowWord;  // the whole text

    static uTweenTextWord* Begin(Text& label, float from, float to, float duration, float delay);

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenTextWord> s_Class;
};
