#pragma once

#include "engine/controls/ImmediateGui.h"
#include "engine/draw/Texture.h"
#include "engine/object/Behaviour.h"

#include <map>
#include <vector>

class SceneObject;

// Changes a character's face between the pictures that its model has for it. While the component is enabled, the screen has a button
// for each expression.
class RoleExpressionCtrl final : public Behaviour, public ImmediateGuiHook {
public:
    enum class RoleExpressionType : int { Normal = 0, Smile = 1, Num = 2 };  // Num: how many there are
    struct ExpressionData {
        RoleExpressionType expType = RoleExpressionType::Normal;
        Use<Texture> mainTex, normalTex;

    private:
        static const Class<ExpressionData> s_Class;
    };

    Ref<SceneObject> faceRoot;  // the object with the renderer of the face
    std::vector<ExpressionData> expressions;

    // Throws, and leaves the face as it is, when the model has no such expression or no face.
    void SetExpression(RoleExpressionType type);

    void OnStarted() override;
    void OnGui(ImmediateGui& gui) override;

private:
    static const Class<RoleExpressionCtrl> s_Class;

    std::map<RoleExpressionType, ExpressionData> m_Expressions;
};
