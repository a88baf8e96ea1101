#include "engine/pack/TextAsset.h"

#include "engine/base/Utf16.h"

std::string TextAsset::Text() const { return Utf16::Decode(m_Bytes); }

const Class<TextAsset> TextAsset::s_Class("TextAsset", [](Builder<TextAsset>& c) {
    c.Base<Asset>();
    c.Saved("m_Bytes", &TextAsset::m_Bytes);
    c.MadeFrom(".lua .json .txt .bytes .xml .csv", "m_Bytes");
    c.Property("bytes", &TextAsset::Bytes);
    c.Property("text", &TextAsset::Text);
});
