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

// Counts a frame as three seconds at most: after a longer one, only one text comes, and not all that were due meanwhile.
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
    item->SetActive(true);  // the template may be inactive
    StartItemMoves(*item);
}

namespace {

void Slide(SceneObject& item, const SceneObject& to, const Callback<void()>& then) {
    constexpr float Seconds = 1;
    auto* const slide = uTweenWorldPosition::Begin(item, item.GetTransform().Position(), to.GetTransform().Position(), Seconds, 0);
    if (slide)
        slide->SetActionOnFinished(then);  // replaces the callback of an earlier slide, whose tween Begin may have reused
}

}  // namespace

void UIAutoScrollText::StartItemMoves(SceneObject& item) {
    SendAwayCurrent();
    Slide(item, *chatText, {this, [this, arriving = Ref<SceneObject>(&item)] { OnArrived(arriving); }});
}

// Sends away the present text here, too: after two calls of AddText within a second, both texts are on their way at
// once, and the first one has to leave when the second one arrives.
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
    c.Needed("chatText", &UIAutoScrollText::chatText);    // template of all texts, at the position where they are read
    c.Needed("content", &UIAutoScrollText::content);      // the parent of the texts
    c.Needed("bornPoint", &UIAutoScrollText::bornPoint);  // where texts come from
    c.Needed("gonePoint", &UIAutoScrollText::gonePoint);  // where texts go
    c.Saved("tempText", &UIAutoScrollText::tempText);
});
