/*
 * Shows an expression by swapping two textures of the face's material. OnStarted turns the saved
 * list into a map by type, and SetExpression looks only in that map, so it knows no expression
 * before OnStarted has run, nor one that is added to the list later. OnGui calls SetExpression for
 * the button that is pressed.
 */
#include "client/actors/RoleExpressionCtrl.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/draw/Renderer.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void RoleExpressionCtrl::OnStarted() {
    // Without this, a second start would take the entries of the first for duplicates.
    m_Expressions.clear();
    for (const ExpressionData& expression : expressions)
        if (!m_Expressions.emplace(expression.expType, expression).second)
            throw KeyError("The expression " + ToText(expression.expType) + " is there twice.");
}

void RoleExpressionCtrl::SetExpression(RoleExpressionType type) {
    Renderer* const face = faceRoot->GetComponent<Renderer>();
    // This is the renderer's own material, not the shared one, so the new textures are meant for
    // this face alone.
    Material* const material = face ? face->OwnMaterial() : nullptr;
    if (!material)
        ThrowMissingReference();
    const auto expression = m_Expressions.find(type);
    // The search is finished before the first texture is set, so an unknown type can't leave the
    // face half changed.
    if (expression == m_Expressions.end())
        throw KeyError("The face has no expression " + ToText(type) + ".");
    material->SetTexture("_MainTex", expression->second.mainTex.Get());
    material->SetTexture("_BumpMap", expression->second.normalTex.Get());
}

void RoleExpressionCtrl::OnGui(ImmediateGui& gui) {
    // Num is 2, so the loop runs over 0 and 1, Normal and Smile. A new expression has to be put
    // before Num to get a button.
    for (int type = 0; type < static_cast<int>(RoleExpressionType::Num); ++type)
        if (const auto expression = static_cast<RoleExpressionType>(type); gui.Button(ToText(expression)))
            SetExpression(expression);
}

static const Class<RoleExpressionCtrl::RoleExpressionType> s_RoleExpressionType("RoleExpressionCtrl.RoleExpressionType");

const Class<RoleExpressionCtrl::ExpressionData> RoleExpressionCtrl::ExpressionData::s_Class(
    "RoleExpressionCtrl.ExpressionData", [](Builder<ExpressionData>& c) {
        c.Saved("expType", &ExpressionData::expType);
        c.Saved("mainTex", &ExpressionData::mainTex);      // for the property "_MainTex" of the face's material
        c.Saved("normalTex", &ExpressionData::normalTex);  // for the property "_BumpMap" of the face's material
    });

const Class<RoleExpressionCtrl> RoleExpressionCtrl::s_Class("RoleExpressionCtrl", [](Builder<RoleExpressionCtrl>& c) {
    c.Base<Behaviour>();
    c.Saved("faceRoot", &RoleExpressionCtrl::faceRoot);
    c.Saved("expressions", &RoleExpressionCtrl::expressions);
});
