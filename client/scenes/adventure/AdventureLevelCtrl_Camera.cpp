// The level's camera, taps on the level, and the transition to another picture.
#include "client/scenes/adventure/AdventureLevelCtrl.h"

#include "client/camera/CameraModule.h"
#include "client/camera/SubCamera.h"
#include "client/scenes/hub/PlayerMoveController.h"
#include "client/ui/boxes/UI_SwitchScreen_Update.h"
#include "client/ui/panels/UIManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/object/Layers.h"

#include <utility>

// --- Which camera it is ---

void AdventureLevelCtrl::SetUseSubCamera(bool use) {
    m_UseSubCamera = use;
    // Only gets what the chosen way still lacks, so switching back and forth neither makes a
    // second sub camera nor adds the layers to the main camera again.
    InitLevelCamera();
}

void AdventureLevelCtrl::AddCameraLayerNames(const std::string& layer) {
    m_CameraLayerNames.push_back(layer);
    // A sub camera that was made without layer names keeps its own layers, so here the name is
    // only remembered. The main camera isn't told either: it gets the names once, in
    // InitLevelCamera.
    if (m_HasSubCameraLayers && m_SubCamera)
        m_SubCamera->SetLayers(m_CameraLayerNames);
}

void AdventureLevelCtrl::InitLevelCamera() {
    if (m_UseSubCamera) {
        if (!m_SubCamera) {
            m_SubCamera = SubCamera::CreateSubCamera("PlayerCamera", m_CameraLayerNames);
            m_HasSubCameraLayers = !m_CameraLayerNames.empty();
            // Clearing only the depth keeps the main camera's picture as the background behind the
            // characters.
            m_SubCamera->SetSubCameraClearFlags(ClearMode::DepthOnly);
            if (const Camera* const main = m_SubCamera->LastMainCamera())
                m_MainCameraOrginPos = main->GetTransform().Position();
        }
        m_SubCamera->ShowSubCamera(true);
    } else if (!m_CameraModule) {
        m_CameraModule = CameraModule::Instance();
        // The layers are added to the mask with a bitwise or, so the camera goes on drawing what
        // it drew before. This happens only when m_CameraModule is first fetched.
        if (Camera* const camera = m_CameraModule ? m_CameraModule->GetCamera() : nullptr)
            for (const std::string& layer : m_CameraLayerNames)
                camera->SetCullingMask(camera->CullingMask() | Layers::BitOf(Layers::Number(layer)));
    }
}

Camera* AdventureLevelCtrl::GetSubCamera() const {
    if (IsSubCameraUsed())
        return m_SubCamera->Sub_Camera();
    return m_CameraModule ? m_CameraModule->GetCamera() : nullptr;
}

Camera* AdventureLevelCtrl::GetUICamera() const { return Ref(UIManager::GetInst())->UICamera(); }

// --- Where it is ---

void AdventureLevelCtrl::SetLevelCameraPos(const Vector3& position) {
    if (IsSubCameraUsed())
        return m_SubCamera->SetMainCameraPos(position);
    if (!m_CameraModule)
        return;
    // Both the module and the camera are set: GetLevelCameraPos reads the module's position, while
    // the picture depends on the camera's transform.
    m_CameraModule->SetPos(position);
    if (Camera* const camera = m_CameraModule->GetCamera())
        camera->GetTransform().SetPosition(position);
}

void AdventureLevelCtrl::SetLevelCameraRot(const Vector3& degrees) {
    if (IsSubCameraUsed())
        return m_SubCamera->SetMainCameraRot(degrees);
    if (!m_CameraModule)
        return;
    m_CameraModule->SetRot(Quaternion::Euler(degrees));
    if (Camera* const camera = m_CameraModule->GetCamera())
        camera->GetTransform().SetRotation(m_CameraModule->Rot());
}

Vector3 AdventureLevelCtrl::GetLevelCameraPos() const {
    if (IsSubCameraUsed()) {
        const Camera* const main = m_SubCamera->LastMainCamera();
        return main ? main->GetTransform().Position() : Vector3();
    }
    return m_CameraModule ? m_CameraModule->Pos() : Vector3();
}

void AdventureLevelCtrl::ResetCameraPos(const Vector3& playerPosition) {
    // With the default offset, a player at (10, 0, 0) puts the camera at (12, 5.1, -17.88).
    m_CameraOriginPos = playerPosition - m_CameraPosOffset;
    SetLevelCameraPos(m_CameraOriginPos);
    SetLevelCameraRot(m_CameraRot);
    // Measured from where the camera is now, not copied from m_CameraPosOffset, so that
    // OnLateFrame continues from the camera's actual place without a jump.
    m_CameraAndPlayerOffset = playerPosition - GetLevelCameraPos();
}

void AdventureLevelCtrl::OnLateFrame() {
    if (!m_IsUpdateCameraPos || !m_OwnPlayerMoveCtrl)
        return;
    const Vector3 wanted = m_OwnPlayerMoveCtrl->GetTransform().Position() - m_CameraAndPlayerOffset;
    // The z of ResetCameraPos replaces the wanted one, so a player who walks into the depth of the
    // scene doesn't pull the camera along. In the example of ResetCameraPos, a player at (15, 1,
    // 4) gives (17, 6.1, -13.88), which becomes (17, 6.1, -17.88).
    SetLevelCameraPos(LimitCameraPos({wanted.x, wanted.y, m_CameraOriginPos.z}));
}

void AdventureLevelCtrl::ResetLastOkCameraPos() { m_LastOkCameraPosLeft = m_LastOkCameraPosRight = {}; }

// Tests the limits from the wanted position, not from where the camera is held. That is how a held
// camera gets free again: once the player has gone back far enough, the limit is out of view from
// there.
Vector3 AdventureLevelCtrl::LimitCameraPos(const Vector3& wanted) {
    const Camera* const eye = Camera::Main();
    if (!eye)
        return wanted;
    // Rays through the middle row of the screen. At 1920 by 1080, the three below go through x =
    // 0, 960 and 1920 at y = 540.
    const auto rayAt = [eye](int x) { return eye->ScreenPointToRay({static_cast<float>(x), static_cast<float>(Screen::Height() / 2), 0}); };
    const Ray left = rayAt(0), centre = rayAt(Screen::Width() / 2), right = rayAt(Screen::Width());
    // The camera's up axis. isInView removes this component from the vector to a limit, so that only how far the limit is
    // to the side counts, and not how high it is in the picture.
    const Vector3 up = Cross(centre.Origin + eye->GetTransform().Forward() - left.Origin, right.Origin - left.Origin).Normalized();
    const auto isInView = [&](const Ref<SceneObject>& limit, const Ray& edge) {
        if (!limit)
            return false;
        const Vector3 place = limit->GetTransform().Position();
        const Vector3 way(place.x - wanted.x, 0, place.z - wanted.z);
        // In view means nearer to the centre ray than the edge is: with an edge at 40 degrees, a
        // limit at 30 counts and one at 50 doesn't. The angle has no sign, so a left limit also
        // counts when it is to the right of the centre.
        return Angle(edge.Direction, centre.Direction) > Angle(way - up * Dot(way, up), centre.Direction);
    };
    // The first frame with the limit in view stores the wanted position, and later frames get that
    // same position back.
    const auto hold = [&](Vector3& lastOk) { return lastOk == Vector3::Zero ? lastOk = wanted : lastOk; };
    // The left limit goes first: when both are in view, it alone decides.
    if (isInView(m_CameraPosLeftLimitObj, left))
        return hold(m_LastOkCameraPosLeft);
    if (isInView(m_CameraPosRightLimitObj, right))
        return hold(m_LastOkCameraPosRight);
    // With no limit in view, both stored places are dropped, so that the next limit holds the
    // camera where it is met then.
    ResetLastOkCameraPos();
    return wanted;
}

// --- Taps ---

void AdventureLevelCtrl::OnTapped(const std::vector<RayHit>& hits) {
    for (const RayHit& hit : hits)
        if (hit.Object)  // the callback for a nearer object may have destroyed this one
            m_TapCallbackFunc(hit.Object.Get());
}

// --- A change of the screen ---

// What the first camera draws is in front of what the others draw.
void AdventureLevelCtrl::InitSwitchScreenCameras() {
    UI_SwitchScreen_Update& screen = *UI_SwitchScreen_Update::Instance();
    // The list is built anew, so cameras from an earlier call don't stay in it. The order matters:
    // the UI, then the characters, then the main camera.
    screen.ClearCamera();
    screen.AddCamera(GetUICamera());
    screen.AddCamera(GetSubCamera());
    // Without a sub camera, GetSubCamera has already given the main camera, which mustn't be added
    // twice.
    if (IsSubCameraUsed())
        screen.AddCamera(m_SubCamera->LastMainCamera());
}

void AdventureLevelCtrl::DoSwitchScreen(float startDelay, float endDelay, bool closeBlackBG, const Callback<void()>& onDone) {
    UI_SwitchScreen_Update::Instance()->DoCaptureAndPlay(startDelay, endDelay, closeBlackBG, onDone);
}

void AdventureLevelCtrl::SetSwitchScreenParam(int depthBits, int height) {
    UI_SwitchScreen_Update::Instance()->SetSwitchScreenParam(depthBits, height);
}

void AdventureLevelCtrl::SetSwitchScreenBlackBGShow(bool show) { UI_SwitchScreen_Update::Instance()->SetBlackBGShow(show); }

void AdventureLevelCtrl::SetSwitchScreenPrefabName(const std::string& effect, const std::string& door) {
    UI_SwitchScreen_Update::SetPrefabName(effect, door);
}

void AdventureLevelCtrl::ReleaseSwitchScreen() { UI_SwitchScreen_Update::ReleaseAll(); }
