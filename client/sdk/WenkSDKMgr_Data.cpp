/*
 * Keeps each platform record as a JSON object behind a shared pointer, which Entries creates when
 * needed and StringToData replaces.
 */
#include "client/config/json/JsonManager.h"
#include "client/sdk/WenkSDKMgr.h"
#include "engine/base/Errors.h"

using WenkBaseData = WenkSDKMgr::WenkBaseData;

// Stored as text, beginning with "0". Records made for answers count too, so the numbers of the
// reports may have gaps.
WenkBaseData::WenkBaseData() { SetData("data_ins_key", instanceCounter++); }

// Reading functions need an object as well, so this is const and m_Entries mutable.
Json& WenkBaseData::Entries() const {
    if (!m_Entries)
        m_Entries = std::make_shared<Json>(Json::Object());
    return *m_Entries;
}

void WenkBaseData::SetData(std::string_view key, std::optional<std::string_view> text) { Entries().Set(key, text ? Json(*text) : Json()); }

std::string WenkBaseData::GetData(std::string_view key) const { return Entries()[key].TextForm(); }

int WenkBaseData::GetInt(std::string_view key) const { return ToInt32(GetData(key)); }

bool WenkBaseData::GetBool(std::string_view key) const { return GetInt(key) == 1; }

std::string WenkBaseData::DataToString() const { return JsonManager::Serialize(Entries()); }

void WenkBaseData::StringToData(std::string_view text) {
    Entries() = Json::Object();  // also empties what attMap has returned
    std::optional<Json> read = JsonManager::DeserializeWithDigits<Json>(text.empty() ? "{}" : text);
    if (read && !read->IsObject())
        throw TypeError("A platform record is no JSON object.");  // without the text, which may contain credentials
    // A new object: a pointer from an earlier attMap keeps the emptied one.
    m_Entries = read ? std::make_shared<Json>(*std::move(read)) : nullptr;
}
