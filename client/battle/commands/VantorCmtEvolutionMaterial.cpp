/*
 * Init gathers the meshes below the chosen character that have both materials and a skin. Play
 * puts the Evolution material on them, OnFrame blends one of its numbers, and Stop sets the final
 * number and puts Normal back. All of them work on m_Meshes, so an empty list turns them into
 * no-ops, and LetGoOfTheNextOne empties it as soon as the character belongs to somebody else.
 */
#include "client/battle/commands/VantorCmtEvolutionMaterial.h"

#include "client/actors/EvolutionMaterial.h"
#include "client/actors/VantorActorCtrl.h"
#include "engine/frame/Clock.h"
#include "engine/math/Math.h"
#include "engine/model/SkinnedMeshRenderer.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void VantorCmtEvolutionMaterial::Init(VantorCmtTimeLineCtrl& ctrl) {
    VantorCmtBase::Init(ctrl);
    ElapsedTime = 0;
    m_Meshes.clear();
    const Ref<VantorActorCtrl>& actor = Actor();
    if (!actor)
        return;
    for (Component* const component : actor->GetSceneObject().GetComponentsInChildren(Class<EvolutionMaterial>::Info())) {
        auto* const materials = static_cast<EvolutionMaterial*>(component);
        auto* const skin = component->GetSceneObject().GetComponent<SkinnedMeshRenderer>();
        if (skin && materials->Normal && materials->Evolution)  // a mesh without one of them would be invisible
            m_Meshes.push_back({materials, skin});
    }
}

const Ref<VantorActorCtrl>& VantorCmtEvolutionMaterial::Actor() const { return m_eTarget == CmtTarget::TARGET ? TargetCtrl : OwnerCtrl; }

void VantorCmtEvolutionMaterial::LetGoOfTheNextOne() {
    if (const Ref<VantorActorCtrl>& actor = Actor(); actor && IsSomebodyElse(*actor))
        m_Meshes.clear();
}

void VantorCmtEvolutionMaterial::Play() {
    VantorCmtBase::Play();
    LetGoOfTheNextOne();
    // The material has to change before SetValue, which writes to whatever material the mesh has
    // at that moment.
    for (const Mesh& mesh : m_Meshes)
        if (mesh.Skin)
            mesh.Skin->SetSharedMaterial(mesh.Materials->Evolution.Get());
    SetValue(StartValue);
}

void VantorCmtEvolutionMaterial::Stop(bool immediately) {
    VantorCmtBase::Stop(immediately);
    LetGoOfTheNextOne();
    // Comes before the loop for the same reason: afterwards, EndValue would go into the Normal
    // material.
    SetValue(EndValue);
    for (const Mesh& mesh : m_Meshes)
        if (mesh.Skin)
            mesh.Skin->SetSharedMaterial(mesh.Materials->Normal.Get());
}

void VantorCmtEvolutionMaterial::OnFrame() {
    if (!IsPlaying() || IsPause())
        return;
    LetGoOfTheNextOne();
    // With Start 1, End 4 and both FirstTime and ThirdTime 0.5, blendEnd is 2.5; at ElapsedTime
    // 1.5 the share is (1.5 - 0.5) / (2.5 - 0.5) = 0.5. If the two waits leave no time between
    // them, the condition is never true, so the division can't be by zero.
    const float blendEnd = End - Start - ThirdTime;
    if (FirstTime < ElapsedTime && ElapsedTime < blendEnd)
        SetValue(Math::Lerp(StartValue, EndValue, (ElapsedTime - FirstTime) / (blendEnd - FirstTime)));
    ElapsedTime += Clock::DeltaTime();
}

void VantorCmtEvolutionMaterial::SetValue(float value) {
    for (const Mesh& mesh : m_Meshes)
        if (Material* const material = mesh.Skin ? mesh.Skin->SharedMaterial() : nullptr)
            material->SetFloat(ShaderProperty, value);
}

static const Class<VantorCmtEvolutionMaterial::CmtTarget> s_CmtTarget("VantorCmtEvolutionMaterial.CmtTarget");

const Class<VantorCmtEvolutionMaterial> VantorCmtEvolutionMaterial::s_Class(
    "VantorCmtEvolutionMaterial", [](Builder<VantorCmtEvolutionMaterial>& c) {
        c.Base<VantorCmtBase>();
        c.Saved("m_eTarget", &VantorCmtEvolutionMaterial::m_eTarget);
        c.Saved("ShaderProperty", &VantorCmtEvolutionMaterial::ShaderProperty);
        c.Saved("StartValue", &VantorCmtEvolutionMaterial::StartValue);
        c.Saved("EndValue", &VantorCmtEvolutionMaterial::EndValue);
        c.Saved("FirstTime", &VantorCmtEvolutionMaterial::FirstTime);
        c.Saved("ThirdTime", &VantorCmtEvolutionMaterial::ThirdTime);
    });
