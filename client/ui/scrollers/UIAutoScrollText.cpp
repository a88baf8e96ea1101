#include "client/ui/scrollers/UIAutoScrollText.h"

#include "client/anim/tweens/places/uTweenWorldPosition.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float SecondsOfText = 3;

}  // namespace

void UIAutoScrollText::OnStarted() {
    constexpr float ForEver = -1;
    tickTimers.Wait(SecondsOfText, ForEver, SecondsOfText, {this, &UIAutoScrollText::ShowNextText});
}

// After a frame as long as several texts, the next one comes, and not all of them.
void UIAutoScrollText::OnFrame() { tickTimers.OnUpdate(std::min(Clock::UnscaledDeltaTime(), SecondsOfText)); }

void UIAutoScrollText::ShowNextText() {
    if (tempText.empty())
        return;
    AddText(tempText[textIndex]);
    textIndex = (textIndex + 1) % tempText.size();
}

void UIAutoScrollText::AddText(const std::string& text) {
    if (!chatText || !content || !bornPoint || !gonePoint)
        return;
    SceneObject* const item = SceneObject::Copy(chatText.Get(), &content->GetTransform());
    item->GetTransform().SetPosition(bornPoint->GetTransform().Position());
    item->GetTransform().SetLocalScale({1, 1, 1});
    if (auto* const label = item->GetComponent<Text>())
        label->SetText(text);
    item->SetActive(true);  // the template need not be seen
    StartItemMoves(*item);
}

namespace {

void Slide(SceneObject& item, const SceneObject& to, const Callback<void()>& then) {
    constexpr float Seconds = 1;
    auto* const slide = uTweenWorldPosition::Begin(item, item.GetTransform().Position(), to.GetTransform().Position(), Seconds, 0);
    if (slide)
        slide->SetActionOnFinished(then);  // in place of that of an earlier slide, which this one may have been
}

}  // namespace

void UIAutoScrollText::StartItemMoves(SceneObject& item) {
    SendAwayCurrent();
    Slide(item, *chatText, {this, [this, arriving = Ref<SceneObject>(&item)] { OnArrived(arriving); }});
}

// One that a script has added may arrive together with the next.
void UIAutoScrollText::OnArrived(const Ref<SceneObject>& item) {
    SendAwayCurrent();
    currentItem = item;
}

void UIAutoScrollText::SendAwayCurrent() {
    const Ref<SceneObject> leaving = std::exchange(currentItem, {});
    if (leaving && gonePoint)
        Slide(*leaving, *gonePoint, {leaving.Get(), [leaving] { Destroy(leaving.Get()); }});
}

const Class<UIAutoScrollText> UIAutoScrollText::s_Class("UIAutoScrollText", [](Builder<UIAutoScrollText>& c) {
    c.Base<Behaviour>();
    c.Needed("chatText", &UIAutoScrollText::chatText);    // what all texts look like, standing where they are to be read
    c.Needed("content", &UIAutoScrollText::content);      // they come below this
    c.Needed("bornPoint", &UIAutoScrollText::bornPoint);  // where they come from
    c.Needed("gonePoint", &UIAutoScrollText::gonePoint);  // where they go
    c.Saved("tempText", &UIAutoScrollText::tempText);
});
