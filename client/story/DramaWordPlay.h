#pragma once

#include "client/anim/TimerMgr.h"
#include "engine/object/Behaviour.h"
#include "engine/script/ScriptReference.h"

#include <cstddef>
#include <string>

// Writes a line into the TextPic beside it, letter by letter, behind what stands there. Marks of a markup are letters like others.
class DramaWordPlay final : public Behaviour {
public:
    float speed = 1;                   // letters a second, of the latest line
    float CallFinishedTime = 0.5f;     // seconds from the last letter to the call
    ScriptFunction onPlayFinishedLua;  // once for each line that is there, by itself or at once; also when the next one has begun

    // A line without letters: nothing happens.
    void PlayDrama(const std::string& text, int lettersPerSecond);
    // The whole line now, in place of all that stands there. Nothing happens until the call that the last one leads to.
    void ShowAllText();

    void OnFrame() override;

private:
    static const Class<DramaWordPlay> s_Class;

    void WriteNext();
    void CallWhenFinished();

    TimerMgr timers;            // one while it writes
    std::size_t wordIndex = 0;  // in 16-bit units
    std::string fullText;
    bool isShowAll = false;
};
