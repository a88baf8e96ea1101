/*
 * Puts one shared overlay material on the texts and images of an object's subtree. OnCreated has
 * to come before OnStarted, which hands the material out.
 */
#include "client/ui/effects/AddGUIOverlayShader.h"

#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"

void AddGUIOverlayShader::OnCreated() {
    // The material is static, so an instance loads it only while none is held; after a failed
    // load, the next instance tries again.
    if (!OverlayMaterial)
        OverlayMaterial = Resources::Load<Material>("Material/MatOverlay");
    if (!OverlayMaterial)
        Log::Error("!!!AddGUIOverlayShader Error: Shader(UI/Overlay) not find!!!");
}

void AddGUIOverlayShader::OnStarted() {
    for (const ClassInfo* const kind : {&Class<Text>::Info(), &Class<Image>::Info(), &Class<RawImage>::Info()})
        for (Component* const element : GetSceneObject().GetComponentsInChildren(*kind, true))
            static_cast<Graphic*>(element)->SetMaterial(OverlayMaterial.Get());
}

const Class<AddGUIOverlayShader> AddGUIOverlayShader::s_Class("AddGUIOverlayShader", [](Builder<AddGUIOverlayShader>& c) {
    c.Base<Behaviour>();
});
