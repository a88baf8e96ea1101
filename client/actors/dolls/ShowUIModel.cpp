/*
 * Creates dolls for screens, finds them again by number, and keeps the lights they need.
 * CreateUIModel enters its doll into m_DollDict at once, CreateUIModelRT only from the callback
 * that reports the loaded model. The functions that act on a doll look it up through Find or
 * FindActor and do nothing when that gives null. m_LightInfoDict holds lights by side, with
 * pictures under a key of their own, and each entry lists the dolls that keep it. RemoveModelDoll
 * takes a doll off that list, and the last one to go takes the light with it.
 */
#include "client/actors/dolls/ShowUIModel.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/actors/dolls/RTCameraCtrl.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/scripting/Util.h"
#include "client/ui/panels/UIManager.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/ui/RawImage.h"

#include <algorithm>

namespace {

constexpr float FadeSeconds = 0.12f;
// ModelPlayAnimation books the return to idle under this name and cancels it by the same name.
constexpr const char* StandIdleCall = "Stand idle";
// Keeps the lights of pictures apart from those of the sides in m_LightInfoDict: a picture on side
// 1 uses key 101, and a character on side 1 uses key 1.
constexpr double m_RTSideBase = 100;

// The number of the light for pictures on this side, which is also part of their dolls' names.
int PictureSide(int side) { return Math::TruncateToInt(m_RTSideBase + side); }

// Turns a size in percent into a scale with which a model has the same size in units of the canvas on all screens.
float SizeOf(int percent) {
    // Only a height scale above the width scale makes models smaller. With 1.2 and 1.0 the ratio
    // is 120, so 100 percent gives 100 / 120, about 0.83 of the camera's orthographic size; with
    // equal scales it gives the full size.
    const float height = UIManager::ScreenHeightScale(), width = UIManager::ScreenWidthScale();
    float ratio = height > width ? 100 * height / width : 100;
    // The ratio is a divisor below, so zero or a negative value must not get through.
    if (ratio <= 0)
        ratio = 100;
    return Ref(Ref(UIManager::GetInst())->UICamera())->OrthographicSize() * static_cast<float>(percent) / ratio;
}

Light* AddLight(const std::string& name, Transform* parent, std::string_view layer) {
    SceneObject* const object = SceneObject::Create(name);
    object->GetTransform().SetParent(parent);
    auto* const light = object->AddComponent<Light>();
    // The mask limits the light to one layer, so that the lights of the two sides don't add up on
    // the same character.
    light->SetCullingMask(Layers::MaskOfNames({layer}));
    return light;
}

void DestroyLight(Light* light) {
    // AddLight makes an object just for the light, so the whole object goes, not only the
    // component.
    if (light)
        Destroy(&light->GetSceneObject());
}

}  // namespace

std::shared_ptr<ShowUIModel> ShowUIModel::GetInst() {
    static const auto s_Instance = std::make_shared<ShowUIModel>();
    return s_Instance;
}

// --- Showing one ---

int ShowUIModel::CreateUIModel(int iSide, const std::string& sModelName, int iScale, int iPosX, int iPosY, Transform* kParent) {
    const float yaw = iSide == 1 ? 133.0f : iSide == 2 ? -133.0f : 0;
    return CreateUIModel(iSide, sModelName, iScale, iPosX, iPosY, kParent, {0, yaw, 0});
}

int ShowUIModel::CreateUIModel(int iSide, const std::string& sModelName, int iScale, int iPosX, int iPosY, Transform* kParent,
                               const Vector3& kEuler) {
    const auto onLoaded = [iSide](DollControl* doll) {
        // The light of side 2 shines on the layer UI2 alone, so the model has to be moved there to
        // be lit by it.
        if (iSide == 2)
            Util::SetLayer(doll->ModelObj(), Layers::UI2);
    };
    const float size = SizeOf(iScale);
    DollControl* const doll = DollControl::CreateDollAsync(
        sModelName, Math::TruncateToInt(size * 100), sModelName + "_" + ToText(iSide) + "_uidoll", kParent, {}, kEuler,
        DollTypeEnum::UIShow, false, true, false, {nullptr, onLoaded}, false, 500, 500);
    doll->GetTransform().SetLocalScale({size, size, size});
    doll->StandInScreen({static_cast<float>(iPosX), -static_cast<float>(iPosY), 0});
    onLoaded(doll);  // the model may be there already, and be drawn before the callback comes
    // Entered before the model has loaded, so the number that is returned works right away.
    m_DollDict.insert_or_assign(doll->Id(), doll);
    // Every side but 2 shares the light of side 1, so a doll on side 0 or 3 also keeps that one
    // alive.
    AcquireSideLight(iSide == 2 ? 2 : 1, doll->Id());
    return doll->Id();
}

int ShowUIModel::CreateUIModelRT(int side, const std::string& sModelName, bool bAddLight, int iScale, const Vector3& kLocalPos,
                                 const Vector3& kLocalEuler, Transform* kParent, int iRTWidth, int iRTHeight, RawImage* kImage,
                                 bool bEnableMask, const Callback<void(SceneObject*)>& kCallComplete) {
    // The callback keeps this ShowUIModel alive until the model has loaded: scripts may drop it before.
    const auto onLoaded = [self = shared_from_this(), side, kCallComplete](DollControl* doll) {
        self->m_DollDict.insert_or_assign(doll->Id(), doll);
        if (!kCallComplete)
            return;
        // The script's callback may remove the doll, so the Ref is checked again before the layer
        // is set.
        const Ref<DollControl> loaded = doll;
        kCallComplete(doll->DollObj());
        if (loaded && side != 1)
            loaded->SetLayerID("UI2");
    };
    DollControl* const doll = DollControl::CreateDollAsync(
        sModelName, iScale, sModelName + "_" + ToText(PictureSide(side)) + "_uidoll_rt", kParent, kLocalPos, kLocalEuler,
        DollTypeEnum::UIShowRt, false, false, false, {nullptr, onLoaded}, true, iRTWidth, iRTHeight);
    // Read before doll may be ended below; the number is returned in that case, too.
    const int id = doll->Id();
    if (kImage)
        doll->SetImageRT(kImage, bEnableMask);
    // A doll without a model also gets no light: as it never enters m_DollDict, RemoveModelDoll
    // would return before taking it off the light's list.
    if (!Ref(AssetBundleModule::GetInst())->HasTemplate(sModelName))
        doll->End();  // no pack has its model: its callback never comes, so RemoveModelDoll could never remove it
    else if (bAddLight)
        AddPictureLight(side, id);
    return id;
}

void ShowUIModel::RemoveModelDoll(int iInstanceID) {
    const auto found = m_DollDict.find(iInstanceID);
    if (found == m_DollDict.end())
        return;
    // Copied, because erasing the entry makes found invalid. The light is left even if the doll
    // itself is already gone; otherwise its number would keep the light on.
    const Ref<DollControl> doll = found->second;
    m_DollDict.erase(found);
    LeaveLight(iInstanceID);
    if (doll)
        doll->End();
}

void ShowUIModel::ClearAllModeDoll() {
    // The dict is emptied before the first doll ends, so whatever End sets off in this class can't
    // change the container under the loop. The lights below are handled in the same way.
    for (const auto& [id, doll] : std::exchange(m_DollDict, {}))
        if (doll)
            doll->End();
    for (const auto& [side, info] : std::exchange(m_LightInfoDict, {}))
        DestroyLight(info.m_Light.Get());
}

// --- What it does ---

DollControl* ShowUIModel::Find(int id) const {
    const auto found = m_DollDict.find(id);
    // Null stands both for an unknown number and for a doll that has been destroyed, so callers
    // need a single check.
    return found == m_DollDict.end() ? nullptr : found->second.Get();
}

VantorActorCtrl* ShowUIModel::FindActor(int id) const {
    DollControl* const doll = Find(id);
    VantorActorCtrl* const actor = doll ? doll->ActorCtrl() : nullptr;
    // An actor without m_kAnimCtrl counts as none, which lets callers use that pointer unchecked.
    return actor && actor->m_kAnimCtrl ? actor : nullptr;
}

void ShowUIModel::SetPosAndRot(int iInstanceID, const Vector3& kPos, const Quaternion& kRot, const Vector3& kScale) {
    if (DollControl* const doll = Find(iInstanceID))
        doll->SetPosRotScale(kPos, kRot, kScale);
}

void ShowUIModel::SetRot(int iInstanceID, float fRotY) {
    if (DollControl* const doll = Find(iInstanceID))
        doll->SetRot({0, fRotY, 0});
}

void ShowUIModel::SetModelActive(int iInstanceID, bool bActive) {
    if (DollControl* const doll = Find(iInstanceID))
        doll->SetModelActive(bActive);
}

void ShowUIModel::ModelPlayAnimation(int iInstanceID, AnimType eAnimType) {
    VantorActorCtrl* const actor = FindActor(iInstanceID);
    if (!actor)
        return;
    const AnimationCtrl& player = *actor->m_kAnimCtrl;
    // Has to be asked before PlayAnim, which starts this very clip. If a clip of 2 seconds was
    // already playing with 0.5 left, idle follows after 0.5 seconds, not after 2.
    const bool wasUnderWay = player.IsPlayingAnim(eAnimType);
    actor->PlayAnim(eAnimType, FadeSeconds);
    // A clip that was playing already may just go on, and then ends when its present cycle does.
    const float seconds = wasUnderWay ? player.GetRemainLength(eAnimType) : player.GetAnimLength(eAnimType);

    // Not null, as FindActor has just found its actor through the same number.
    DollControl& doll = *Find(iInstanceID);
    doll.CancelCalls(StandIdleCall);  // else the end of the clip before would end this one, too
    // Returns only after the cancelling: no return to idle is booked, and one left from an earlier
    // clip can't interrupt the repetition.
    if (eAnimType == AnimType::SPE_IDLE)
        return;
    doll.CallLater(StandIdleCall, seconds, [&doll, eAnimType] {
        // Asked for again when the call comes instead of being captured, as the model may be gone
        // or replaced by then.
        VantorActorCtrl* const present = doll.ActorCtrl();
        if (!present)
            return;
        present->StopAnim(eAnimType);  // some clips hold their last pose, in a layer above the idle clip
        present->PlayAnim(AnimType::IDLE, FadeSeconds);
    });
}

void ShowUIModel::DollControlPlayAnimation(SceneObject* kDollObj, AnimType eAnimType) {
    if (const auto* const doll = kDollObj ? kDollObj->GetComponent<DollControl>() : nullptr)
        ModelPlayAnimation(doll->Id(), eAnimType);
}

float ShowUIModel::GetModelAnimationLength(int iInstanceID, AnimType eAnimType) {
    const VantorActorCtrl* const actor = FindActor(iInstanceID);
    return actor ? actor->m_kAnimCtrl->GetAnimLength(eAnimType) : -1;
}

SceneObject* ShowUIModel::GetModelObj(int iInstanceID) {
    const DollControl* const doll = Find(iInstanceID);
    return doll ? doll->ModelObj() : nullptr;
}

SceneObject* ShowUIModel::GetTextureRTObj(int iInstanceID) {
    const DollControl* const doll = Find(iInstanceID);
    return doll ? doll->TextureRTObj() : nullptr;
}

void ShowUIModel::IsSetCustomCtrlModel(int, bool bSet) {
    for (const auto& [id, doll] : m_DollDict)
        if (doll)
            doll->SetCustomCtrlModel(bSet, true);
}

// --- The lights ---

void ShowUIModel::AcquireSideLight(int side, int dollId) {
    SceneObject* const canvas = UIManager::UICanvasObj();
    if (!canvas)
        return;
    const std::string name = "UILight_" + ToText(side);
    // An entry alone isn't enough: the light hangs below the canvas and can disappear with it.
    // Without its object, a new light is made and replaces the entry.
    if (const auto found = m_LightInfoDict.find(side); found != m_LightInfoDict.end() && canvas->FindChild(name)) {
        UIModelLightInfo& info = found->second;
        // A doll is listed once at most, so that one removal is enough to release the light.
        if (std::ranges::find(info.m_IDList, dollId) == info.m_IDList.end())
            info.m_IDList.push_back(dollId);
        // SetLightOn may have switched the light off for earlier characters; the new one needs it
        // on.
        return SetLightOn(side, true);
    }
    Light* const light = AddLight(name, &canvas->GetTransform(), side == 1 ? "UI" : "UI2");
    light->GetTransform().SetLocalEulerAngles({35.432f, -97.789f, 162.126f});
    light->SetBounceIntensity(0);
    m_LightInfoDict.insert_or_assign(side, UIModelLightInfo{{dollId}, light});
}

void ShowUIModel::AddPictureLight(int side, int dollId) {
    const int key = PictureSide(side);
    // The dict is checked first because GetRTCamreaObj makes a camera when the doll has none,
    // which would be wasted if the light exists.
    const SceneObject* const camera = m_LightInfoDict.contains(key) ? nullptr : RTCameraCtrl::GetRTCamreaObj(dollId);
    if (!camera)
        return;
    // The light becomes a sibling of the camera, not its child: DeleteRTCameraObj destroys what is
    // below the camera, and the light may serve pictures of other dolls.
    Light* const light = AddLight("UIModelRTLight", camera->GetTransform().Parent(), side == 1 ? "UIRT" : "UI2");
    m_LightInfoDict.insert_or_assign(key, UIModelLightInfo{{dollId}, light});
}

void ShowUIModel::LeaveLight(int dollId) {
    for (auto entry = m_LightInfoDict.begin(); entry != m_LightInfoDict.end(); ++entry) {
        UIModelLightInfo& info = entry->second;
        // Nothing erased means that the doll doesn't keep this light, so the search goes on. From
        // a list of 7 and 9, removing 7 leaves the light on, and removing 9 destroys it.
        if (!std::erase(info.m_IDList, dollId))
            continue;
        if (info.m_IDList.empty()) {
            DestroyLight(info.m_Light.Get());
            m_LightInfoDict.erase(entry);
        }
        // A doll is on the list of one light at most, so the search can end. It also has to: after
        // the erase above, entry must not be advanced.
        return;
    }
}

Light* ShowUIModel::FindLight(int side) const {
    const auto found = m_LightInfoDict.find(side);
    return found == m_LightInfoDict.end() ? nullptr : found->second.m_Light.Get();
}

void ShowUIModel::ModifyLight(int iSide, float fIntensity, float fBounceIntensity) {
    if (Light* const light = FindLight(iSide)) {
        light->SetIntensity(fIntensity);
        light->SetBounceIntensity(fBounceIntensity);
    }
}

void ShowUIModel::ModifyLightTrans(int iSide, const Transform& kTrans) {
    if (Light* const light = FindLight(iSide))
        light->GetTransform().SetLocalRotation(kTrans.LocalRotation());
}

void ShowUIModel::ModifyLightRotation(int iSide, const Vector3& kEuler) {
    if (Light* const light = FindLight(iSide))
        light->GetTransform().SetLocalEulerAngles(kEuler);
}

void ShowUIModel::SetLightOn(int iSide, bool bOn) {
    // Only the object is switched off. The entry and its list stay, so the same light can be
    // switched on again.
    if (Light* const light = FindLight(iSide))
        light->GetSceneObject().SetActive(bOn);
}

const Class<ShowUIModel> ShowUIModel::s_Class("ShowUIModel", [](Builder<ShowUIModel>& c) {
    c.New<>();
    c.Function("GetInst", &ShowUIModel::GetInst);
    c.Variable("ModelScaleSize", &ShowUIModel::ModelScaleSize);
    // The name alone is ambiguous between the two member functions, so Overload picks each by its
    // parameters.
    c.Function("CreateUIModel", Overload<int, const std::string&, int, int, int, Transform*>(&ShowUIModel::CreateUIModel));
    c.Function("CreateUIModel", Overload<int, const std::string&, int, int, int, Transform*, const Vector3&>(&ShowUIModel::CreateUIModel));
    // The last number is ignored.
    c.Function("CreateUIModel", [](ShowUIModel& show, int side, const std::string& model, int scale, int x, int y, Transform* parent, int) {
        return show.CreateUIModel(side, model, scale, x, y, parent);
    });
    // Here, too, the number at the end is accepted and dropped.
    c.Function("CreateUIModel", [](ShowUIModel& show, int side, const std::string& model, int scale, int x, int y, Transform* parent,
                                   const Vector3& euler, int) { return show.CreateUIModel(side, model, scale, x, y, parent, euler); });
    c.OneErrorText("CreateUIModel");
    c.Function("CreateUIModelRT", &ShowUIModel::CreateUIModelRT);
    c.Function("RemoveModelDoll", &ShowUIModel::RemoveModelDoll);
    c.Function("ClearAllModeDoll", &ShowUIModel::ClearAllModeDoll);
    c.Function("SetPosAndRot", &ShowUIModel::SetPosAndRot);
    c.Function("SetRot", &ShowUIModel::SetRot);
    c.Function("SetModelActive", &ShowUIModel::SetModelActive);
    c.Function("ModelPlayAnimation", &ShowUIModel::ModelPlayAnimation);
    c.Function("DollControlPlayAnimation", &ShowUIModel::DollControlPlayAnimation);
    c.Function("GetModelAnimationLength", &ShowUIModel::GetModelAnimationLength);
    c.Function("GetModelObj", &ShowUIModel::GetModelObj);
    c.Function("GetTextureRTObj", &ShowUIModel::GetTextureRTObj);
    c.Function("IsSetCustomCtrlModel", &ShowUIModel::IsSetCustomCtrlModel);
    c.Function("ModifyLight", &ShowUIModel::ModifyLight);
    c.Function("ModifyLightTrans", &ShowUIModel::ModifyLightTrans);
    c.Function("ModifyLightRotation", &ShowUIModel::ModifyLightRotation);
    c.Function("SetLightOn", &ShowUIModel::SetLightOn);
});
