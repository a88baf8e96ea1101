/*
 * Looks up one text by the saved Type and ID at the start and writes it into the Text component of
 * the same object, if there is one.
 */
#include "client/ui/language/LanguageText.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"

void LanguageText::OnStarted() {
    // Unlike in LanguageImage, 0 is looked up, too.
    if (ID < 0)
        return;
    Localization = LanguageService::Instance();
    const std::string& text = Localization->GetFromFile(Type, ID);
    if (auto* const label = GetSceneObject().GetComponent<Text>())
        label->SetText(text);
}

const Class<LanguageText> LanguageText::s_Class("LanguageText", [](Builder<LanguageText>& c) {
    c.Base<Behaviour>();
    c.Saved("ID", &LanguageText::ID);
    c.Saved("Type", &LanguageText::Type);
});
