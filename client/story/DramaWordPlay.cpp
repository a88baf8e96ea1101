/*
 * Writes a line with a repeating timer, which takes fullText one UTF-16 code unit at a time,
 * counted by wordIndex. Both ways to finish, the last letter and ShowAllText, clear the timer and
 * have onPlayFinishedLua called after CallFinishedTime. OnFrame drives the timer.
 */
#include "client/story/DramaWordPlay.h"

#include "client/ui/text/TextPic.h"
#include "engine/base/Utf16.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

void DramaWordPlay::PlayDrama(const std::string& text, int lettersPerSecond) {
    if (text.empty())
        return;
    fullText = text;
    speed = static_cast<float>(std::max(lettersPerSecond, 1));  // or the line would never end
    wordIndex = 0;
    timers.Clear();
    // After 0.1 seconds, WriteNext is called again and again until the timers are cleared. 20
    // letters per second make an interval of 0.05 seconds.
    timers.Wait(0.1f, -1, 1 / speed, {this, &DramaWordPlay::WriteNext});
}

void DramaWordPlay::WriteNext() {
    if (timers.IsEmpty())
        return;  // in a long frame, the timer fires more often than there are letters
    auto& label = GetSceneObject().Need<TextPic>();
    // A character of two UTF-16 code units is written with the second one.
    const std::size_t start = Utf16::ByteOf(fullText, wordIndex), end = Utf16::ByteOf(fullText, ++wordIndex);
    label.SetText(label.GetText() + fullText.substr(start, end - start));
    if (end < fullText.size())
        return;
    timers.Clear();
    CallWhenFinished();
}

void DramaWordPlay::ShowAllText() {
    if (isShowAll)
        return;
    GetSceneObject().Need<TextPic>().SetText(fullText);
    isShowAll = true;
    // Otherwise WriteNext would add further letters behind the full text.
    timers.Clear();
    CallWhenFinished();
}

void DramaWordPlay::CallWhenFinished() {
    CallLater("onPlayFinishedLua", CallFinishedTime, [this] {
        if (!onPlayFinishedLua)
            return;
        // Reset before the call, so that ShowAllText works again for a line that the callback
        // begins.
        isShowAll = false;
        onPlayFinishedLua();
    });
}

void DramaWordPlay::OnFrame() { timers.OnUpdate(Clock::DeltaTime()); }

const Class<DramaWordPlay> DramaWordPlay::s_Class("DramaWordPlay", [](Builder<DramaWordPlay>& c) {
    c.Base<Behaviour>();
    c.Function("PlayDrama", &DramaWordPlay::PlayDrama);
    c.Function("ShowAllText", &DramaWordPlay::ShowAllText);
    c.Field("speed", &DramaWordPlay::speed);
    c.Variable("onPlayFinishedLua", &DramaWordPlay::onPlayFinishedLua);
    c.Field("CallFinishedTime", &DramaWordPlay::CallFinishedTime);
});
