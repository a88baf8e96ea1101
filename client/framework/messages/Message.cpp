/*
 * Writes a message as three labelled parts, with "null" for missing ones.
 */
#include "client/framework/messages/Message.h"

std::string Message::ToString() const {
    return "Notification Name: " + m_Name + "\nBody:" + (m_Body.IsNil() ? "null" : m_Body.TextForm()) +
           "\nType:" + (m_Type.empty() ? "null" : m_Type);
}
