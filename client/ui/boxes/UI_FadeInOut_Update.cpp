#include "client/ui/boxes/UI_FadeInOut_Update.h"

#include "client/anim/tweens/elements/uTweenColor.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"

namespace {

constexpr Color Clear(0, 0, 0, 0), Black(0, 0, 0, 1);

}  // namespace

void UI_FadeInOut_Update::FadeIn(float duration, const ScriptFunction& onDoneScript, const Callback<void()>& onDone) {
    Fade(Clear, Black, duration, onDoneScript, onDone);
}

void UI_FadeInOut_Update::FadeOut(float duration, const ScriptFunction& onDoneScript, const Callback<void()>& onDone) {
    Fade(Black, Clear, duration, onDoneScript, onDone);
}

void UI_FadeInOut_Update::Fade(const Color& from, const Color& to, float duration, const ScriptFunction& onDoneScript,
                               const Callback<void()>& onDone) {
    if (!m_Image_Black)
        return;
    uTweenColor* const tween = uTweenColor::Begin(m_Image_Black->GetSceneObject(), from, to, duration, 0);
    m_Image_Black->SetRaycastTarget(tween->IsEnabled());  // a tween without a duration has ended already, without its callback
    tween->SetActionOnFinished({this, [this] { m_Image_Black->SetRaycastTarget(false); }});
    Timers.Wait(duration, {this, [=] {
                               onDoneScript();
                               onDone();
                           }});
}

void UI_FadeInOut_Update::CloseUI() {
    Timers.Clear();
    PanelManager::ClosePanelUI(&GetSceneObject());
}

void UI_FadeInOut_Update::OnFrame() { Timers.OnUpdate(Clock::DeltaTime()); }

const Class<UI_FadeInOut_Update> UI_FadeInOut_Update::s_Class("UI_FadeInOut_Update", [](Builder<UI_FadeInOut_Update>& c) {
    c.Base<Behaviour>();
    c.Saved("m_Image_Black", &UI_FadeInOut_Update::m_Image_Black);
});
