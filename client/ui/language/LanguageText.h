#pragma once

#include "client/assets/texts/LanguageService.h"
#include "engine/object/Behaviour.h"

// Fills the text of its object in the player's language, once, when it starts.
class LanguageText final : public Behaviour {
public:
    int ID = 0;  // the text's id in the table of its Type; below 0, the text stays as it is
    TextType Type = TextType::INTERFACE;
    std::shared_ptr<LanguageService> Localization;  // null until OnStarted sets the text

    void OnStarted() override;

private:
    static const Class<LanguageText> s_Class;
};
