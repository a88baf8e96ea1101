#pragma once

#include "client/battle/commands/VantorCmtBase.h"

class EvolutionMaterial;
class SkinnedMeshRenderer;

// All meshes of a character that have an EvolutionMaterial wear it, while one of its numbers goes from one value to another.
//
// Afterwards they have their usual material, not the colours that scripts gave to this one character. Who has become somebody else
// by then takes its place in the timeline's CompleteCallFunc, when this ends with the timeline's last frame.
class VantorCmtEvolutionMaterial final : public VantorCmtBase {
public:
    enum class CmtTarget : int { SELF = 0, TARGET = 1 };

    void Init(VantorCmtTimeLineCtrl& ctrl) override;
    void Stop(bool immediately) override;
    void Play() override;

    void OnFrame() override;

private:
    static const Class<VantorCmtEvolutionMaterial> s_Class;

    const Ref<VantorActorCtrl>& Actor() const;
    void LetGoOfTheNextOne();  // who came out of the pool in the meantime has looks of his own
    void SetValue(float value);

    CmtTarget m_eTarget = CmtTarget::SELF;
    std::string ShaderProperty;  // such as "_Progress" of the shader "Model/Evolution"
    float StartValue = 0, EndValue = 0;
    float FirstTime = 0;  // seconds before the change
    float ThirdTime = 0;  // seconds after it

    struct Mesh {
        Ref<EvolutionMaterial> Materials;
        Ref<SkinnedMeshRenderer> Skin;
    };
    std::vector<Mesh> m_Meshes;
    float ElapsedTime = 0;  // since the timeline began, while this plays
};
