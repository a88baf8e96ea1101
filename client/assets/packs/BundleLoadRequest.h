#pragma once

#include "client/assets/AssetBundleMD5.h"
#include "client/assets/packs/LoadedAB.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class PackRead;

// A pack that is being opened. Packs that came with the application may have other file names (ClientConfig's DESKey) and
// masked bytes (its XORKey); downloaded ones are plain.
class BundleLoadRequest {
public:
    // Begins to read at once. An error is logged; the request then is done, and OnFinish returns null.
    BundleLoadRequest(std::string packName, std::string referrer, LoadedABType type, AssetBundleLoadCallBack callback);
    ~BundleLoadRequest();
    BundleLoadRequest(const BundleLoadRequest&) = delete;

    const std::string name;
    std::vector<std::string> Dependeccies;  // the packs that it needs directly
    std::vector<std::string> Awaited;       // those of them that have to be there first
    std::string Missing;                    // one of Awaited that could not be loaded, or empty

    bool IsDone() const;
    void AddCallBack(const AssetBundleLoadCallBack& callback) { m_CallBack += callback; }
    // Returns the loaded pack, or null when its file is missing or damaged. `callback` is set to the callbacks of all who asked for it.
    std::shared_ptr<LoadedAB> OnFinish(AssetBundleLoadCallBack& callback);
    // Call instead of OnFinish when nobody needs the pack any more: closes it, also if it is still being opened.
    void Drop();

    // Opens a pack synchronously, from a folder that ends with "/". Null, and an error in the log, when the file is missing or damaged.
    static Pack* LoadAssetbundleSync(std::string_view folder, std::string_view packName);

private:
    static std::shared_ptr<PackRead> LoadAssetbundleAsync(std::string_view folder, std::string_view packName);
    static std::string GetDESName(std::string_view packName);

    std::shared_ptr<PackRead> m_CreateRequest;
    std::string m_DependenciesBy;
    AssetBundleLoadCallBack m_CallBack;
    LoadedABType m_Type;
};
