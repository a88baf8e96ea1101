#pragma once

#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"
#include "engine/frame/Routine.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

class Image;

// A transition from one screen to another: a mask image shows a picture of the old one, while everything below is replaced. Then
// scripts let it disappear by the "_Progress" of its material:
//
//     switch:TryPlay(function() OpenNextScreen() switch.Step = 0.1 ... end)
//
// It belongs on a part of a panel that is drawn over the next panel. The mask has to be a child, since it is inactive for a moment:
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
    // Takes the picture at the end of this frame, shows it on the mask and calls back.
    void TryPlay(const Callback<void()>& onCaptured);
    // Makes the mask show nothing.
    void MakeTextureTransparent();

    float Step() const { return m_Material->GetFloat("_Progress"); }  // 0: all of the picture is there; 1: nothing
    void SetStep(float step) { m_Material->SetFloat("_Progress", step); }

    void OnDestroyed() override;

private:
    static const Class<UI_MaskScreenSwitch_Update> s_Class;

    Routine Capture(Callback<void()> onCaptured);
    void Show(Texture* picture);

    Ref<Image> m_ImageMask;  // needs a material whose shader has the property "_Progress", such as UI/Transition
    Use<Material> m_Material;
    Use<Texture> m_tex;
    Ref<Texture> m_Picture;  // the latest one that this component created
};
