/*
 * Converts bits to a text of flags before writing and back after reading. Both loops run from the
 * end, so the order is reversed twice and comes out as it was.
 */
#include "client/config/json/JsonSerialization.h"

#include "engine/object/Class.h"

void JsonSerializationBitArray::FillFlags() {
    m_Flags.clear();
    // With the bits {true, false}, bit 1 gives '0' and then bit 0 gives '1': "01".
    for (std::size_t bit = m_Bits.size(); bit-- > 0;)
        m_Flags += m_Bits[bit] ? '1' : '0';
}

void JsonSerializationBitArray::FillBits() {
    m_Bits.clear();
    for (std::size_t place = m_Flags.size(); place-- > 0;)
        m_Bits.push_back(m_Flags[place] == '1');
}

const Class<JsonSerializationBitArray> JsonSerializationBitArray::s_Class(
    "JsonSerializationBitArray", [](Builder<JsonSerializationBitArray>& c) {
        c.Saved("flags", &JsonSerializationBitArray::m_Flags);
        c.BeforeWrite<&JsonSerializationBitArray::FillFlags>();
        c.AfterRead<&JsonSerializationBitArray::FillBits>();
    });
