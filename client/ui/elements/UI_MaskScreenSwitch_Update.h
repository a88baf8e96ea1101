#pragma once

#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"
#include "engine/frame/Routine.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

class Image;

// A change of the screen behind its own picture: a mask image shows what there was to see, while everything below it is replaced,
// and then goes by its material's "_Progress":
//
//     switch:TryPlay(function() OpenNextScreen() switch.Step = 0.1 ... end)
//
// It stands on a part of a panel, above the next panel in the drawing order, and has the mask below it, which it switches off for a
// moment:
//
//     Object "Switch" {
//         RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, SizeDelta = {0, 0}},
//         UI_MaskScreenSwitch_Update {m_ImageMask = "Mask"}, SortingLayerController {orderOpValue = 500},
//         Object "Mask" {
//             Active = false,                                         -- until there is a picture
//             RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, SizeDelta = {0, 0}},
//             Image {Material = "ui/Switch", RaycastTarget = false},  -- and no sprite
//             AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"},         -- to the edges of very wide screens
//         },
//     },
//
// with ui/Switch.lua:
//
//     return Material {Shader = "UI/Transition", Properties = {{Name = "_MaskTex", Picture = "ui/Clouds"}}}
class UI_MaskScreenSwitch_Update final : public Behaviour {
public:
    // At the end of this frame.
    void TryPlay(const Callback<void()>& onCaptured);
    // The mask shows nothing any more.
    void MakeTextureTransparent();

    float Step() const { return m_Material->GetFloat("_Progress"); }  // 0: all of the picture is there; 1: nothing
    void SetStep(float step) { m_Material->SetFloat("_Progress", step); }

    void OnDestroyed() override;

private:
    static const Class<UI_MaskScreenSwitch_Update> s_Class;

    Routine Capture(Callback<void()> onCaptured);
    void Show(Texture* picture);

    Ref<Image> m_ImageMask;
    Use<Material> m_Material;
    Use<Texture> m_tex;
    Ref<Texture> m_Picture;  // the latest that was made here
};
