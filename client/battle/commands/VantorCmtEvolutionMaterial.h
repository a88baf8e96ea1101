#pragma once

#include "client/battle/commands/VantorCmtBase.h"

class EvolutionMaterial;
class SkinnedMeshRenderer;

// Gives a character's meshes the material Evolution of their EvolutionMaterial, and changes one of its numbers from StartValue to
// EndValue.
//
// Afterwards, the meshes have their usual material, without colours that scripts gave to this one character. So let the command end
// with the timeline's last frame, and replace the character with its evolved form in the timeline's CompleteCallFunc.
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
    void LetGoOfTheNextOne();  // forgets the meshes if the character is used for somebody else by now
    void SetValue(float value);

    CmtTarget m_eTarget = CmtTarget::SELF;
    std::string ShaderProperty;  // such as "_Progress" of the shader "Model/Evolution"
    float StartValue = 0, EndValue = 0;
    float FirstTime = 0;  // seconds before the change
    float ThirdTime = 0;  // seconds after the change

    struct Mesh {
        Ref<EvolutionMaterial> Materials;
        Ref<SkinnedMeshRenderer> Skin;
    };
    std::vector<Mesh> m_Meshes;
    float ElapsedTime = 0;  // seconds that it has played since the timeline began
};
