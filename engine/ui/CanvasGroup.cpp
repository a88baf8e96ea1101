/*
 * Links an enabled group to the RectTransform of its object and passes on its changes. Alpha and
 * ray-cast blocking go to CanvasTree as a change of rules, interactability to the listeners on and
 * below the object. AllowsInteraction finds groups through the same links, climbing from an object
 * to its parents.
 */
#include "engine/ui/CanvasGroup.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/CanvasTree.h"
#include "engine/ui/RectTransform.h"

void CanvasGroup::OnEnabled() {
    RectTransform& rect = RectTransform::OfOrMake(GetSceneObject());
    rect.m_Group = this;
    CanvasTree::NoteRulesChange(rect);
    // An interactable group forbids nothing, so controls needn't hear of it. The link is set
    // before, so that listeners asking AllowsInteraction get the new answer.
    if (!m_Interactable)
        TellControls();
}

void CanvasGroup::OnDisabled() {
    RectTransform& rect = RectTransform::OfOrMake(GetSceneObject());
    rect.m_Group = nullptr;
    CanvasTree::NoteRulesChange(rect);
    if (!m_Interactable)
        TellControls();
}

void CanvasGroup::SetAlpha(float alpha) {
    if (alpha == m_Alpha)
        return;
    m_Alpha = alpha;
    Apply();
}

void CanvasGroup::SetBlocksRaycasts(bool on) {
    if (on == m_BlocksRaycasts)
        return;
    m_BlocksRaycasts = on;
    Apply();
}

void CanvasGroup::Apply() {
    // While disabled, the group only stores the value. OnEnabled notes the change later.
    if (IsActiveAndEnabled())
        CanvasTree::NoteRulesChange(RectTransform::OfOrMake(GetSceneObject()));
}

void CanvasGroup::SetInteractable(bool on) {
    if (on == m_Interactable)
        return;
    m_Interactable = on;
    if (IsActiveAndEnabled())
        TellControls();
}

void CanvasGroup::TellControls() {
    for (Component* component : GetSceneObject().GetComponentsInChildren(Class<Behaviour>::Info()))
        if (auto* listener = dynamic_cast<CanvasGroupListener*>(component); listener && !component->IsDestroyed())
            listener->OnCanvasGroupChanged();
}

bool CanvasGroup::AllowsInteraction(const SceneObject& object) {
    // One forbidding group at any height is enough. Disabled groups don't count, as OnDisabled has
    // cleared their link.
    for (const SceneObject* node = &object; node; node = node->Parent()) {
        const RectTransform* rect = RectTransform::Of(&node->GetTransform());
        if (rect && rect->m_Group && !rect->m_Group->m_Interactable)
            return false;
    }
    return true;
}

const Class<CanvasGroup> CanvasGroup::s_Class("CanvasGroup", [](Builder<CanvasGroup>& c) {
    c.Base<Behaviour>();
    c.Field("Alpha", &CanvasGroup::m_Alpha, &CanvasGroup::SetAlpha);
    c.Field("Interactable", &CanvasGroup::m_Interactable, &CanvasGroup::SetInteractable);
    c.Field("BlocksRaycasts", &CanvasGroup::m_BlocksRaycasts, &CanvasGroup::SetBlocksRaycasts);
});
