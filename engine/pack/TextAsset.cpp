/*
 * Holds a packed file's bytes unchanged and decodes them anew at every call of Text, so no decoded
 * copy is kept.
 */
#include "engine/pack/TextAsset.h"

#include "engine/base/Utf16.h"
#include "engine/object/Class.h"

std::string TextAsset::Text() const { return Utf16::Decode(m_Bytes); }

const Class<TextAsset> TextAsset::s_Class("TextAsset", [](Builder<TextAsset>& c) {
    c.Base<Asset>();
    c.Field("Bytes", &TextAsset::m_Bytes, nullptr);
    c.MadeFrom(".lua .json .txt .bytes .xml .csv", "Bytes");
    c.Property("Text", &TextAsset::Text);
});
