// Pictures that change while the player waits, and the buttons that open web pages.
#include "client/boot/update/UI_ResUpdate_Panel_Update.h"

#include "client/config/StringConst.h"
#include "engine/base/Text.h"
#include "engine/controls/Button.h"
#include "engine/device/OpenAddress.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Text.h"
#include "engine/ui/Image.h"

namespace {

constexpr int JumpTextIds[] = {BootTextId::FacebookLink, BootTextId::OtherDownloads};

}  // namespace

// Pictures have names such as "sky_2". Number 1 is shown first, then the others in the order of their files. Number 0 is only shown by
// ShowFirstLoadingImage, which the game doesn't call. Pictures without a number aren't shown.
void UI_ResUpdate_Panel_Update::LoadLoadingImages() {
    for (Object* const asset : Resources::LoadAll("LoadingImg", &Class<Sprite>::Info())) {
        const int index = static_cast<int>(m_LoadingImgs.size());
        m_LoadingImgs.emplace_back(static_cast<Sprite*>(asset));
        const std::string& name = asset->Name();
        const auto number = ParseInt32(std::string_view(name).substr(name.find('_') + 1));
        if (!number)
            continue;
        if (*number <= 0)
            m_FirstLoadingImgIndex = index;
        else if (*number == 1)
            m_LoadingImgOrder.insert(m_LoadingImgOrder.begin(), index);
        else
            m_LoadingImgOrder.push_back(index);
    }
}

void UI_ResUpdate_Panel_Update::ShowImage(int index) {
    Image_Loading->SetColor(Color::White);
    Image_Loading->SetSprite(m_LoadingImgs[static_cast<std::size_t>(index)].Get());
}

void UI_ResUpdate_Panel_Update::ShowNextLoadingImage() {
    if (m_LoadingImgOrder.empty() || !m_IsPlayLoadingImg)
        return;
    ShowImage(m_LoadingImgOrder[m_LoadingImgCursor]);
    m_LoadingImgCursor = (m_LoadingImgCursor + 1) % m_LoadingImgOrder.size();
    m_LastLoadingImgTime = Clock::RealTime();
}

void UI_ResUpdate_Panel_Update::ShowFirstLoadingImage() {
    if (m_FirstLoadingImgIndex >= 0)
        ShowImage(m_FirstLoadingImgIndex);
}

void UI_ResUpdate_Panel_Update::ShowLoadingImageWhenDue() {
    if (m_IsPlayLoadingImg && m_ShowNextLoadingImgTime > 0 && Clock::RealTime() - m_LastLoadingImgTime > m_ShowNextLoadingImgTime)
        ShowNextLoadingImage();
}

void UI_ResUpdate_Panel_Update::StartPlayLoadingImage(bool keepTimer) {
    m_IsPlayLoadingImg = true;
    if (!keepTimer)
        m_LastLoadingImgTime = Clock::RealTime();
}

void UI_ResUpdate_Panel_Update::SetLoadingImageState(int buttonType, std::string_view link1, std::string_view link2, int nextImageSeconds) {
    m_ShowNextLoadingImgTime = static_cast<float>(nextImageSeconds);
    m_JumpButtonType = buttonType;
    m_JumpUrls.resize(std::size(JumpTextIds));
    if (!link1.empty())
        m_JumpUrls[0] = link1;
    if (!link2.empty())
        m_JumpUrls[1] = link2;
}

void UI_ResUpdate_Panel_Update::SetShowJumpButton(bool show) {
    if (m_JumpButtonType != 0)
        for (const Ref<Button>& button : Button_Jump)
            button->GetSceneObject().SetActive(show);
}

void UI_ResUpdate_Panel_Update::SetJumpButtonTexts() {
    for (std::size_t i = 0; i < std::min(Text_Jump.size(), std::size(JumpTextIds)); ++i)
        Text_Jump[i]->SetText(StringConst::GetText(JumpTextIds[i]).value_or(""));
}

void UI_ResUpdate_Panel_Update::OpenJumpLink(const SceneObject* button) {
    for (std::size_t i = 0; i < std::min(Button_Jump.size(), m_JumpUrls.size()); ++i)
        if (button == &Button_Jump[i]->GetSceneObject() && !m_JumpUrls[i].empty())
            OpenAddress(m_JumpUrls[i]);
}

void UI_ResUpdate_Panel_Update::OnDestroyed() {
    m_FirstLoadingImgIndex = -1;
    m_LoadingImgOrder.clear();
    m_LoadingImgCursor = 0;
    for (const Use<Sprite>& image : std::exchange(m_LoadingImgs, {}))
        Resources::Unload(image.Get());
    // The panel's template refers to one of the pictures. The template is unloaded, too, so that it loads the picture again at the
    // next start.
    Resources::Unload(Resources::Load("UIPrefab/UI_ResUpdate_Panel"));
}
