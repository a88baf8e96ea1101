/*
 * Asks UITools once, at the start, for the picture that the saved CfgType and ImageId name, so a
 * later change of either field leaves the image alone.
 */
#include "client/ui/language/LanguageImage.h"

#include "client/ui/UITools.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"

void LanguageImage::OnStarted() {
    if (ImageId > 0)
        UITools::SetImageSprite(GetSceneObject().GetComponent<Image>(), static_cast<int>(CfgType), ImageId);
}

const Class<LanguageImage> LanguageImage::s_Class("LanguageImage", [](Builder<LanguageImage>& c) {
    c.Base<Behaviour>();
    c.Saved("ImageId", &LanguageImage::ImageId);
    c.Saved("CfgType", &LanguageImage::CfgType);
});
