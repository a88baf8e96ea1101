#pragma once

#include "engine/object/Ref.h"

#include <string>

// Base of what packs hold and components use: pictures, sounds, materials, texts, settings. Carries its own name.
class Asset : public Object {
public:
    const std::string& Name() const override { return m_Name; }
    void SetName(std::string name) override { m_Name = std::move(name); }

private:
    static const Class<Asset> s_Class;

    std::string m_Name;
};
