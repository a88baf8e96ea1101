#pragma once

#include "client/actors/dolls/DollControl.h"

#include <memory>
#include <optional>
#include <string>

// Shows one character in a screen, on the layer of the user interface. Call HidePlayerModel before the screen closes: else a model of
// the same name isn't shown the next time.
class ShowCharacterModel {
public:
    static std::shared_ptr<ShowCharacterModel> GetInst();

    // Replaces the character that is shown, unless that has the same model. The character stands 230 units of the canvas below its
    // anchors, which are set like the parent's. Its size is always the same: modelScale changes nothing. Throws without a parent.
    void ShowPlayerModel(const std::string& modelName, int modelScale, const std::string& objectName, Transform* parent);
    void HidePlayerModel();

private:
    static const Class<ShowCharacterModel> s_Class;

    Ref<DollControl> m_Doll;
    std::optional<std::string> m_ModelName;
};
