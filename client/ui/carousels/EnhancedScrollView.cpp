#include "client/ui/carousels/EnhancedScrollView.h"

#include "client/framework/values/RayHitComparer.h"
#include "client/scripting/timers/DelayLuaFun.h"
#include "client/ui/gestures/FGPanRecognizer.h"
#include "client/ui/gestures/FGTapRecognizer.h"
#include "client/ui/gestures/Fingrid.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Material.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/tween/Tween.h"

#include <algorithm>
#include <limits>

void EnhancedScrollView::InitScroll(const std::vector<std::string>& names, int index) {
    canSlide = false;
    if (!HasPages(names)) {
        scrollViewItems.clear();
        for (const std::string& name : names) {
            SceneObject* const page = GetSceneObject().FindChild(name);
            if (!page)
                return;
            scrollViewItems.emplace_back(page->GetOrAddComponent<ScrollViewItem>());
        }
    }
    const std::size_t count = scrollViewItems.size();
    for (std::size_t i = 0; i < count; ++i)
        scrollViewItems[i]->neighbor = {
            &scrollViewItems[(i + count - 1) % count]->GetSceneObject(), &scrollViewItems[(i + 1) % count]->GetSceneObject()};
    canSlide = true;
    RotateToIndex(index);
}

bool EnhancedScrollView::HasPages(const std::vector<std::string>& names) const {
    return std::ranges::equal(
        scrollViewItems, names, [](const Ref<ScrollViewItem>& page, const std::string& name) { return page && page->Name() == name; });
}

// Turns the ring at once, so that the page with this index comes to the centre.
void EnhancedScrollView::RotateToIndex(int index) {
    // Ends all moves first: otherwise, pages would take places that others are only passing.
    for (const Ref<ScrollViewItem>& page : scrollViewItems)
        page->EndMove();
    FindCenter();
    const int count = static_cast<int>(scrollViewItems.size());
    if (centerIndex == -1 || index < 0 || index >= count)
        return;
    std::vector<ItemPose> poses;
    for (int i = 0; i < count; ++i) {
        const auto place = static_cast<std::size_t>((i + centerIndex - index + count) % count);
        poses.push_back(ItemPose::Of(scrollViewItems[place]->GetSceneObject()));
    }
    for (std::size_t i = 0; i < poses.size(); ++i)
        poses[i].ApplyTo(scrollViewItems[i]->GetSceneObject());
}

void EnhancedScrollView::FindCenter() {
    centerIndex = -1;
    const Camera* const camera = Camera::Main();
    if (!camera)
        return;
    float nearest = std::numeric_limits<float>::infinity();
    for (std::size_t i = 0; i < scrollViewItems.size(); ++i) {
        if (!scrollViewItems[i])
            continue;
        const float distance = Distance(scrollViewItems[i]->GetTransform().Position(), camera->GetTransform().Position());
        if (distance < nearest) {
            nearest = distance;
            centerIndex = static_cast<int>(i);
        }
    }
}

SceneObject* EnhancedScrollView::GetCenterObj() {
    FindCenter();
    return centerIndex == -1 ? nullptr : &scrollViewItems[static_cast<std::size_t>(centerIndex)]->GetSceneObject();
}

// --- Turning ---

void EnhancedScrollView::StartSliding(SlideType direction) {
    if (!canSlide || isSliding)
        return;
    slideElapsed = 0;
    TellCenter(false);
    const auto pages = scrollViewItems;
    for (const Ref<ScrollViewItem>& page : pages)
        if (page)
            page->StartMove(direction);
    isSliding = true;
    m_HasBegun = false;
    Tween::CallLater(0, {this, [this] { m_HasBegun = true; }});  // the time counts from the pages' first step
}

void EnhancedScrollView::OnFrame() {
    if (!isSliding || !m_HasBegun)
        return;
    slideElapsed += Clock::UnscaledDeltaTime();
    if (slideElapsed > playTime) {
        isSliding = false;  // set first: CenterFunc may begin the next turn
        TellCenter(true);
    }
}

void EnhancedScrollView::TellCenter(bool hasArrived) {
    if (!CenterFunc)
        return;
    SceneObject* const page = GetCenterObj();
    CenterFunc(page, hasArrived, centerIndex);
}

void EnhancedScrollView::OnDestroyed() {
    canSlide = false;
    scrollViewItems.clear();
}

// --- Fingers ---

void EnhancedScrollView::OnEnabled() {
    CreateTapRecognizer();
    CreatePanRecognizer();
}

void EnhancedScrollView::OnDisabled() {
    Fingrid::removeGestureRecognizer(tapRecognizer);
    Fingrid::removeGestureRecognizer(panRecognizer);
    tapRecognizer = nullptr;
    panRecognizer = nullptr;
}

void EnhancedScrollView::CreateTapRecognizer() {
    constexpr float tapMaxDuration = 0.5f, tapMaxMovementCm = 5;
    tapRecognizer = std::make_shared<FGTapRecognizer>(tapMaxDuration, tapMaxMovementCm);
    tapRecognizer->gestureRecognizedEvent.Add(this, &EnhancedScrollView::OnTap);
    Fingrid::addGestureRecognizer(tapRecognizer);
}

void EnhancedScrollView::CreatePanRecognizer() {
    panRecognizer = std::make_shared<FGPanRecognizer>(dragOffset);
    panRecognizer->gestureCompleteEvent.Add(this, &EnhancedScrollView::OnPanEnded);
    Fingrid::addGestureRecognizer(panRecognizer);
}

// Asks the recognizer, as no event tells when a second finger ends a drag.
bool EnhancedScrollView::IsPanning() const { return panRecognizer->state() == FGGestureRecognizerState::RecognizedAndStillRecognizing; }

void EnhancedScrollView::OnTap(FGTapRecognizer* tap) {
    if (!panRecognizer || DelayLuaFun::IsInCountDown())  // null if a script has disabled this component at another finger's tap
        return;
    DelayLuaFun::SetNow();
    const Camera* const camera = Camera::Main();
    if (tap->isOnVGUI || IsPanning() || !camera)
        return;
    const Vector2 point = tap->touchLocation();
    if (Distance(tap->startTouchLocation(), point) >= panRecognizer->minDistanceToPanCm * Fingrid::ScreenPixelsPerCm())
        return;  // a drag that a second finger has ended
    constexpr float Farthest = 1000;
    constexpr std::uint32_t AllLayers = ~0u;
    const auto hits = Physics::RaycastAll(camera->ScreenPointToRay(point), Farthest, AllLayers);
    const auto nearest = std::ranges::min_element(hits, RayHitComparer::Comparer);
    SceneObject* const page = GetCenterObj();
    if (nearest != hits.end() && page && nearest->Object->Name() == page->Name())
        ClickFunc(page);
}

void EnhancedScrollView::OnPanEnded(FGPanRecognizer* pan) {
    if (!pan->isOnVGUI)
        StartSliding(pan->endPoint().x > pan->startPoint().x ? SlideType::Right : SlideType::Left);
}

// --- Pages ---

void EnhancedScrollView::SetCollidersEnabled(bool enabled) {
    for (const Ref<ScrollViewItem>& page : scrollViewItems)
        if (auto* const collider = page ? page->GetSceneObject().GetComponent<Collider>() : nullptr)
            collider->SetEnabled(enabled);
}

void EnhancedScrollView::SetPageGrayState(const std::string& name, bool isGray) {
    const SceneObject* const page = GetSceneObject().FindChild(name);
    if (Material* const material = page ? ItemPose::MaterialOf(*page) : nullptr)
        material->SetFloat("_Gray", isGray ? 1 : 0);
}

const Class<EnhancedScrollView> EnhancedScrollView::s_Class("EnhancedScrollView", [](Builder<EnhancedScrollView>& c) {
    using Self = EnhancedScrollView;
    c.Base<Behaviour>();
    c.Field("dragOffset", &Self::dragOffset);            // so many centimetres make a drag; read when the component is enabled
    c.Field("playTime", &Self::playTime);                // seconds after which a turn counts as over; the pages always move for 0.3
    c.Field("centerIndex", &Self::centerIndex);          // the index of the centre page, as GetCenterObj found it last; -1: none
    c.Saved("scrollViewItems", &Self::scrollViewItems);  // the pages; InitScroll sets them
    // Called before each turn and after it. Gets the page in the centre, whether the turn is over, and the page's index.
    c.Variable("CenterFunc", &Self::CenterFunc);
    c.Variable("ClickFunc", &Self::ClickFunc);            // called when the page in the centre is tapped, with the page
    c.Property("CanSlide", nullptr, &Self::SetCanSlide);  // false locks the ring; clicks still count

    c.Function("InitScroll", &Self::InitScroll, Defaults(0));
    c.OneErrorText("InitScroll");
    c.Function("StartSliding", &Self::StartSliding);    // turns the ring by one page; does nothing during a turn
    c.Function("ShowColliders", &Self::ShowColliders);  // lets the pages be tapped again
    c.Function("HideColliders", &Self::HideColliders);  // keeps the pages from being tapped
    c.Function("GetCenterObj", &Self::GetCenterObj);
    c.Function("SetPageGrayState", &Self::SetPageGrayState);  // makes the page with this name gray, or restores its colours
});
