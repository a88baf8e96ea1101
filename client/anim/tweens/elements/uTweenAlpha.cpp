#include "client/anim/tweens/elements/uTweenAlpha.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"

void uTweenAlpha::OnStarted() {
    m_UsesGroup = FindGroup() != nullptr;  // before the first step, which would else also change the object's own graphics
    uTween::OnStarted();
}

void uTweenAlpha::SetValue(const float& alpha) {
    m_Alpha = alpha;
    if (CanvasGroup* const group = FindGroup())
        group->SetAlpha(alpha);
    if (m_UsesGroup)
        return;
    m_Graphics.ForEach(GetSceneObject(), includeChildren, [alpha](Graphic& graphic) {
        Color color = graphic.GetColor();
        color.a = alpha;
        graphic.SetColor(color);
    });
}

CanvasGroup* uTweenAlpha::FindGroup() {
    if (!m_Group)
        m_Group = GetSceneObject().GetComponent<CanvasGroup>();
    return m_Group.Get();
}

const Class<uTweenAlpha> uTweenAlpha::s_Class("Motiva.uTweenAlpha", [](Builder<uTweenAlpha>& c) {
    c.Base<uTween<float>>();
    c.Field("includeChildren", &uTweenAlpha::includeChildren);
    c.Function("Begin", &uTweenAlpha::Begin, Defaults(1, 0));
    c.OneErrorText("Begin");
});
