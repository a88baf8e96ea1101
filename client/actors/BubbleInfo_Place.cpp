// Where bubbles are, and when they are seen.
#include "client/actors/BubbleInfo.h"
#include "client/actors/VantorActorCtrl.h"
#include "client/actors/dolls/DollControl.h"
#include "client/camera/CameraModule.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/math/Math.h"
#include "engine/math/Rect.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

void BubbleInfo::OnLateFrame() {
    if (!IsLoadOk)
        TryCreateUI();
    UpdateFollow();
}

void BubbleInfo::UpdateFollow() {
    Camera* const camera = SceneCamera();
    if (!m_UIRootObj || !camera)
        return;
    const bool isHeadThere = !m_FollowsHeadMark || FindHeadMark();
    CheckMainCameraCanView();
    m_CameraCanView = m_CameraCanView && isHeadThere;
    if (std::exchange(s_ThinnedOutIn, Clock::FrameCount()) != Clock::FrameCount())
        ThinOutNames(*camera);
    const bool isSeen = m_ShowState && m_CameraCanView && !m_IsCovered && !m_IsAstray;
    if (isSeen && s_UICanvas3DShow)
        UICanvas_3D_Obj().SetActive(true);
    m_UIRootObj->SetActive(isSeen);
    if (const Camera* const known = s_UICanvas3D->WorldCamera(); !known || !known->GetSceneObject().IsActive())
        s_UICanvas3D->SetWorldCamera(camera);
    Place(m_UIRootObj->GetTransform(), camera->GetTransform());
    m_IsAstray = s_RoomAbove > 0 && m_ImageBG && !LeaveRoom(m_UIRootObj->GetTransform(), *camera);
    if (m_IsAstray)
        m_UIRootObj->SetActive(false);
}

void BubbleInfo::Place(Transform& root, const Transform& eye) const {
    constexpr float SizeAtDistanceOne = 0.05f;
    const Transform& followed = m_FollowTrans ? *m_FollowTrans : GetTransform();
    const Vector3 position = followed.Position() + UIOffset;
    root.SetPosition(position);
    if (!RotateSameCamera) {
        root.SetLocalScale(UIScale);
        root.SetLocalEulerAngles(followed.LocalEulerAngles() + UIRotation);
        return;
    }
    const float depth = std::abs(Dot(position - eye.Position(), eye.Forward()));
    root.SetLocalScale(IsAutoSize ? UIScale * (depth * SizeAtDistanceOne) : UIScale);
    root.SetRotation(eye.Rotation());
}

// Moves the bubble, which hangs above its place, into the room that it has on the screen, as long as its place is in view. After that,
// it leaves the screen together with its place, and so never jumps. Returns false for a title whose place is behind the camera, and for a
// title that would be lower than its place, or beside it by more than its height: it would seem to belong to something else.
bool BubbleInfo::LeaveRoom(Transform& root, const Camera& camera) const {
    constexpr float Margin = 0.01f;
    const Transform& eye = camera.GetTransform();
    const Vector3 place = root.Position(), at = camera.WorldToViewportPoint(place);
    if (at.z <= 0)
        return !IsTitle;
    const auto corners = m_ImageBG->GetRectTransform().WorldCorners();
    const Vector3 low = camera.WorldToViewportPoint(corners[0]), high = camera.WorldToViewportPoint(corners[2]);
    const float wayDown = std::max(high.y - std::max(1 - s_RoomAbove, at.y - 2 * s_RoomAbove), 0.0f);
    const float wayRight = std::max(std::min(at.x, 0.0f) + std::max(s_RoomAtLeft, Margin) - low.x, 0.0f) -
                           std::max(high.x - std::max(at.x, 1.0f) + Margin, 0.0f);
    if (IsTitle && (high.y - wayDown < at.y || std::abs(wayRight) * camera.Aspect() > high.y - low.y))
        return false;
    const Vector3 unit = camera.WorldToViewportPoint(place + eye.Right() + eye.Up()) - at;
    root.SetPosition(place + eye.Right() * (wayRight / unit.x) - eye.Up() * (wayDown / unit.y));
    // Moves the tip back by as much, so that it still points to the place.
    if (m_Tip && high.x > low.x) {
        const float wide = m_ImageBG->GetRectTransform().Size().x, most = std::max(wide / 2 - m_Tip->Size().x * 2, 0.0f);
        m_Tip->SetAnchoredPosition({Math::Clamp(-wayRight / (high.x - low.x) * wide, -most, most), m_Tip->AnchoredPosition().y});
    }
    return true;
}

// Hides names and titles that couldn't be read since other bubbles cover them. What characters say covers titles, titles cover names, and
// nearer ones cover those behind them. All positions are those of the last frame. A hidden name or title counts as larger and farther away
// than it is: else it would flicker while people walk.
void BubbleInfo::ThinOutNames(const Camera& camera) {
    struct Name {
        bool IsPersons;
        float Distance;
        Rect Place;
        BubbleInfo* Of;
    };
    std::vector<Name> names;
    std::vector<Rect> seen;
    const Transform& eye = camera.GetTransform();
    const Vector3 ahead = eye.Position() + eye.Forward();
    const float unit = camera.WorldToScreenPoint(ahead + eye.Right()).x - camera.WorldToScreenPoint(ahead).x;  // pixels, at distance 1
    for (const auto& [id, bubble] : s_BubbleObjDic) {
        if (!bubble || !bubble->m_UIRootObj || !bubble->m_ShowState || !bubble->m_CameraCanView || bubble->m_IsAstray ||
            bubble->m_Title.empty())
            continue;
        const Transform& root = bubble->m_UIRootObj->GetTransform();
        const Vector3 middle = camera.WorldToScreenPoint(root.Position());
        if (middle.z <= 0)
            continue;
        const float distance = bubble->m_IsCovered ? middle.z * 1.25f : middle.z;
        if (bubble->EBubbleType == BubbbleTypeEnum::BUBBLE_PLAYERNAME) {
            const Vector2 size = bubble->m_TitleSize * (unit * root.WorldScale().x / middle.z);
            names.push_back({true, distance, {middle.x - size.x / 2, middle.y, size.x, size.y}, bubble.Get()});
        } else if ((bubble->EBubbleType == BubbbleTypeEnum::BUBBLE_WORD || bubble->IsTitle) && bubble->m_ImageBG) {
            const auto corners = bubble->m_ImageBG->GetRectTransform().WorldCorners();
            const Vector2 low(camera.WorldToScreenPoint(corners[0])), high(camera.WorldToScreenPoint(corners[2]));
            const Rect place = Rect::FromCorners(low, high);
            if (bubble->IsTitle)
                names.push_back({false, distance, place, bubble.Get()});
            else
                seen.push_back(place);
        }
    }
    std::ranges::stable_sort(names, {}, [](const Name& name) { return std::pair(name.IsPersons, name.Distance); });
    for (Name& name : names) {
        Rect room = name.Place;
        if (name.Of->m_IsCovered) {
            room.y -= room.height / 2;
            room.height *= 2;
        }
        name.Of->m_IsCovered = std::ranges::any_of(seen, [&](const Rect& nearer) { return nearer.Overlaps(room); });
        if (!name.Of->m_IsCovered)
            seen.push_back(name.Place);
    }
}

std::optional<RayHit> BubbleInfo::TitledPlaceAt(Vector2 point, const Camera& camera) {
    for (const auto& [id, bubble] : s_BubbleObjDic) {
        const bool isSeen = bubble && bubble->IsTitle && bubble->m_ImageBG && bubble->m_ImageBG->GetSceneObject().IsActiveInHierarchy();
        Collider* const touched = isSeen ? bubble->GetSceneObject().GetComponent<Collider>() : nullptr;
        if (touched && bubble->m_ImageBG->GetRectTransform().ContainsScreenPoint(point, &camera))
            return RayHit{touched, &bubble->GetSceneObject(), bubble->GetTransform().Position()};
    }
    return std::nullopt;
}

// --- What it follows ---

void BubbleInfo::SetCustomTrans(Transform* place) {
    SetTransToHeadMarkPos(false);
    m_FollowTrans = place;
}

void BubbleInfo::SetTransToHeadMarkPos(bool on) {
    m_FollowsHeadMark = on;
    m_MarkedActor = nullptr;
    if (!on)
        m_FollowTrans = nullptr;
}

// Follows the head mark of the doll's present model, which may come later, go to another doll or be replaced. Returns false while a
// model loads: a name would lie at the doll's feet, and then jump up.
bool BubbleInfo::FindHeadMark() {
    auto* const doll = GetSceneObject().GetComponent<DollControl>();
    VantorActorCtrl* const actor = doll ? doll->ActorCtrl() : nullptr;
    if (m_MarkedActor.Get() == actor)
        return actor || !doll || !doll->IsLoading();
    m_MarkedActor = actor;
    SceneObject* mark = actor ? actor->GetRoot(RootType::ROOT_BUFF) : nullptr;
    if (actor && !mark)
        mark = actor->GetRoot(RootType::NAME_01);
    m_FollowTrans = mark ? &mark->GetTransform() : nullptr;
    return actor;
}

// --- Whether it is seen ---

void BubbleInfo::Set3DUIShowState(bool show) {
    m_ShowState = show;
    if (m_UIRootObj)
        m_UIRootObj->SetActive(show);
}

void BubbleInfo::CheckMainCameraCanView() {
    if (CheckCameraCanViewLength <= 0)
        m_CameraCanView = true;
    else if (const Camera* const camera = SceneCamera())
        m_CameraCanView = IsInView(*camera);
}

bool BubbleInfo::IsInView(const Camera& camera) const {
    const Transform& eye = camera.GetTransform();
    const Vector3 middle = GetTransform().Position() + UIOffset, fromEye = middle - eye.Position();
    if (Dot(eye.Forward(), fromEye) <= 0 || fromEye.Length() > CheckCameraCanViewLength)
        return false;
    const Vector3 side = eye.Right() * CheckCameraCanViewBound;
    return std::ranges::any_of(std::initializer_list{middle - side, middle + side}, [&camera](const Vector3& end) {
        const Vector3 place = camera.WorldToViewportPoint(end);
        return std::min(place.x, place.y) >= 0 && std::max(place.x, place.y) <= 1;
    });
}

Camera* BubbleInfo::SceneCamera() {
    if (!m_CameraModule)
        m_CameraModule = CameraModule::Instance();
    return m_CameraModule ? m_CameraModule->GetCamera() : Camera::Main();
}
