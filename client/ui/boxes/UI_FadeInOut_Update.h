#pragma once

#include "client/anim/TimerMgr.h"
#include "engine/math/Color.h"
#include "engine/object/Behaviour.h"
#include "engine/script/ScriptReference.h"

class Image;

// The panel of UI_FadeInOut_Manager: a black image over the whole screen. While it fades, nothing below can be touched.
class UI_FadeInOut_Update final : public Behaviour {
public:
    TimerMgr Timers;

    // FadeIn fades to black, FadeOut back to the screen, in so many seconds of real time. After as many seconds of game time, the
    // script's function is called, and the callback after it, even if another fade has begun meanwhile.
    void FadeIn(float duration, const ScriptFunction& onDoneScript, const Callback<void()>& onDone);
    void FadeOut(float duration, const ScriptFunction& onDoneScript, const Callback<void()>& onDone);
    void CloseUI();  // closes the panel; the functions of unfinished fades aren't called

    void OnFrame() override;

private:
    static const Class<UI_FadeInOut_Update> s_Class;

    void Fade(const Color& from, const Color& to, float duration, const ScriptFunction& onDoneScript, const Callback<void()>& onDone);

    Ref<Image> m_Image_Black;
};
