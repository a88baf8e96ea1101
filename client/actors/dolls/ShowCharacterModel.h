#pragma once

#include "client/actors/dolls/DollControl.h"

#include <memory>
#include <optional>
#include <string>

// Shows one character in a screen, on the layer of the user interface. Whoever closes the screen hides it first.
class ShowCharacterModel {
public:
    static std::shared_ptr<ShowCharacterModel> GetInst();

    // In place of the one that is shown; the same name changes nothing. Throws without a parent.
    void ShowPlayerModel(const std::string& modelName, int modelScale, const std::string& objectName, Transform* parent);
    void HidePlayerModel();

private:
    static const Class<ShowCharacterModel> s_Class;

    Ref<DollControl> m_Doll;
    std::optional<std::string> m_ModelName;
};
