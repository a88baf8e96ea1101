#pragma once

#include "client/anim/TimerMgr.h"
#include "engine/object/Behaviour.h"
#include "engine/script/ScriptReference.h"

#include <cstddef>
#include <string>

// Writes a line into the TextPic of its object, letter by letter, behind the text that is there. Tags for rich text are written letter
// by letter, too.
class DramaWordPlay final : public Behaviour {
public:
    float speed = 1;                   // letters per second in the latest line, as PlayDrama has set it
    float CallFinishedTime = 0.5f;     // seconds from the last letter to the call of onPlayFinishedLua
    ScriptFunction onPlayFinishedLua;  // called after a line's last letter, and after ShowAllText, even if the next line has begun

    // Begins to write a line. Ignores an empty one.
    void PlayDrama(const std::string& text, int lettersPerSecond);
    // Shows the whole line at once, in place of the label's whole text. Further calls are ignored until onPlayFinishedLua has been
    // called.
    void ShowAllText();

    void OnFrame() override;

private:
    static const Class<DramaWordPlay> s_Class;

    void WriteNext();
    void CallWhenFinished();

    TimerMgr timers;            // one timer while a line is being written
    std::size_t wordIndex = 0;  // of the next letter, in UTF-16 code units
    std::string fullText;
    bool isShowAll = false;
};
