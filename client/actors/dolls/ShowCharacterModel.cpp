/*
 * Holds at most one doll for a screen, together with the name of its model, by which a repeated
 * request is recognized. Showing another model ends the present doll first.
 */
#include "client/actors/dolls/ShowCharacterModel.h"

#include "engine/object/Class.h"

std::shared_ptr<ShowCharacterModel> ShowCharacterModel::GetInst() {
    static const auto s_Inst = std::make_shared<ShowCharacterModel>();
    return s_Inst;
}

void ShowCharacterModel::ShowPlayerModel(const std::string& modelName, int modelScale, const std::string& objectName, Transform* parent) {
    // While nothing has been shown, m_ModelName is empty and equals no string, not even an empty
    // one.
    if (m_ModelName == modelName)
        return;
    HidePlayerModel();
    const Vector3 place{0, -230, -200};
    DollControl* const doll = DollControl::CreateDollAsync(
        modelName, modelScale, objectName, &*Ref(parent), {}, place, DollTypeEnum::UIShow, false, true, false, {}, false, 500, 500);
    doll->GetTransform().SetLocalEulerAngles({0, 180, 0});
    doll->GetTransform().SetLocalScale({2.6f, 2.6f, 2.6f});
    doll->StandInScreen(place);
    // Both are stored last, so a call that throws above doesn't leave its own name behind as the
    // one being shown.
    m_Doll = doll;
    m_ModelName = modelName;
}

void ShowCharacterModel::HidePlayerModel() {
    if (!m_Doll)
        return;
    m_Doll->End();
    m_Doll = nullptr;
    m_ModelName.reset();
}

const Class<ShowCharacterModel> ShowCharacterModel::s_Class("ShowCharacterModel", [](Builder<ShowCharacterModel>& c) {
    c.New<>();
    c.Function("GetInst", &ShowCharacterModel::GetInst);
    c.Function("ShowPlayerModel", &ShowCharacterModel::ShowPlayerModel);
    c.Function("HidePlayerModel", &ShowCharacterModel::HidePlayerModel);
});
