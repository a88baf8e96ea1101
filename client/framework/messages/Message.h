/*
 * Holds a name, a body and a type for delivery to commands and views. These receive it as const,
 * so the setters are for whoever builds the message.
 */
#pragma once

#include "engine/script/ScriptValue.h"

#include <string>
#include <utility>

// A message with a name and any content.
class IMessage {
public:
    virtual ~IMessage() = default;

    virtual const std::string& Name() const = 0;
    virtual const ScriptValue& Body() const = 0;
    virtual void SetBody(ScriptValue body) = 0;
    virtual const std::string& Type() const = 0;
    virtual void SetType(std::string type) = 0;
    virtual std::string ToString() const = 0;
};

class Message final : public IMessage {
public:
    // Body and type may be left out: ToString then shows "null" for them.
    explicit Message(std::string name, ScriptValue body = {}, std::string type = {})
        : m_Name(std::move(name)), m_Type(std::move(type)), m_Body(std::move(body)) {}

    const std::string& Name() const override { return m_Name; }
    // A reference to the stored value: a later SetBody changes what its holder sees.
    const ScriptValue& Body() const override { return m_Body; }
    void SetBody(ScriptValue body) override { m_Body = std::move(body); }
    const std::string& Type() const override { return m_Type; }
    void SetType(std::string type) override { m_Type = std::move(type); }
    std::string ToString() const override;

private:
    std::string m_Name;
    std::string m_Type;
    ScriptValue m_Body;
};
