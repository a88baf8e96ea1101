#pragma once

// Loads resource packs as they are needed.
class AssetBundleModule {
public:
    static AssetBundleModule* GetInst() { return nullptr; }  // none before the game manager has made it
};
