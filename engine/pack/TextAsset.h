#pragma once

#include "engine/object/Asset.h"
#include "engine/object/Class.h"

#include <string>

// A file taken into a pack as it is: a script, a table, any bytes. Its name keeps the file's ending, but for ".bytes".
class TextAsset final : public Asset {
public:
    const std::string& Bytes() const { return m_Bytes; }
    // As UTF-8, without a byte-order mark.
    std::string Text() const;

private:
    static const Class<TextAsset> s_Class;

    std::string m_Bytes;
};
