#pragma once

#include "engine/object/Ref.h"

// An asset that the program itself makes and all share. Made when first asked for, and anew after a script destroyed it:
//
//     static BuiltIn<Texture2D> texture([] { return MakePlain("White", {255, 255, 255, 255}); });
//     return texture.Get();
template <class T>
class BuiltIn {
public:
    explicit BuiltIn(T* (*make)()) : m_Make(make) {}

    T* Get() {
        if (T* const asset = m_Asset.Get())
            return asset;
        T* const asset = m_Make();
        asset->HideFlags = Object::HelperFlags;
        ObjectTable::Own(*asset);  // else it could be destroyed when scripts no longer refer to it
        m_Asset = asset;
        return asset;
    }

private:
    T* (*m_Make)();
    Ref<T> m_Asset;
};
