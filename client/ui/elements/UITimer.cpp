/*
 * Takes the frame's time off LeftTime while the timer runs, and writes the rest to the label found
 * in OnCreated, if there is one.
 */
#include "client/ui/elements/UITimer.h"

#include "engine/base/Format.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"

#include <algorithm>
#include <cmath>

void UITimer::OnCreated() { m_TimeLabel = GetSceneObject().GetComponent<Text>(); }

void UITimer::OnFrame() {
    if (!m_IsRunning || !(LeftTime > 0))
        return;
    LeftTime -= Clock::DeltaTime();
    // The last step may take LeftTime below zero, but the label ends at zero. 75.5 seconds give 1
    // and 15.
    const float shown = std::max(LeftTime, 0.0f);
    if (m_TimeLabel)
        m_TimeLabel->SetText(Format("{0:00} : {1:00}", std::floor(shown / 60), std::floor(std::fmod(shown, 60.0f))));
}

const Class<UITimer> UITimer::s_Class("UITimer", [](Builder<UITimer>& c) {
    c.Base<Behaviour>();
    c.Saved("LeftTime", &UITimer::LeftTime);
    c.Saved("AutoStart", &UITimer::AutoStart);
});
