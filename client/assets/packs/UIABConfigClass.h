#pragma once

#include <string>
#include <utility>

// Kinds of pictures. Each has its own table: that of Head is client/ABFileConfigHead, that of UIOther client/ABFileConfigUI. Num is the
// number of kinds, and has no pictures.
enum class UIConfigTypeEnum : int { Head = 0, Icon = 1, Skill = 2, UIOther = 3, Review = 4, Num = 5 };

// Where a picture of the interface lies.
class UIABConfigClass {
public:
    UIABConfigClass(UIConfigTypeEnum kind, int id, std::string packName, std::string assetName)
        : m_Kind(kind), m_Id(id), m_ABName(std::move(packName)), m_AssetName(std::move(assetName)) {}

    UIConfigTypeEnum Kind() const { return m_Kind; }  // each kind has its own table
    int ID() const { return m_Id; }
    const std::string& ABName() const { return m_ABName; }  // the pack's name without ".vantor3d"
    const std::string& AssetName() const { return m_AssetName; }

private:
    UIConfigTypeEnum m_Kind;
    int m_Id;
    std::string m_ABName, m_AssetName;
};
