#pragma once

#include "client/assets/AssetBundleMD5.h"
#include "client/assets/packs/LoadedAB.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class PackRead;

// A pack that is being opened. If ClientConfig has a DESKey, the files of packs that came with the application have other names than the
// packs; if it has an XORKey, their bytes are masked. Downloaded packs are stored under their names, and unmasked.
class BundleLoadRequest {
public:
    // Begins to read at once. An error is logged; the request then is done, and OnFinish returns null.
    BundleLoadRequest(std::string packName, std::string referrer, LoadedABType type, AssetBundleLoadCallBack callback);
    ~BundleLoadRequest();
    BundleLoadRequest(const BundleLoadRequest&) = delete;

    const std::string name;
    std::vector<std::string> Dependeccies;  // the packs that this one needs directly
    std::vector<std::string> Awaited;       // those of Dependeccies that have to be loaded before this pack
    std::string Missing;                    // a needed pack that could not be loaded, or empty

    bool IsDone() const;
    void AddCallBack(const AssetBundleLoadCallBack& callback) { m_CallBack += callback; }
    // Returns the loaded pack, or null when it could not be opened. Sets `callback` to the callbacks of all requests for this pack.
    std::shared_ptr<LoadedAB> OnFinish(AssetBundleLoadCallBack& callback);
    // Call instead of OnFinish when nobody needs the pack any more: closes it, also if it is still being opened.
    void Drop();

    // Opens a pack synchronously, from a folder that ends with "/". Null, and an error in the log, when the file is missing or
    // damaged, or when the pack is open already.
    static Pack* LoadAssetbundleSync(std::string_view folder, std::string_view packName);

private:
    static std::shared_ptr<PackRead> LoadAssetbundleAsync(std::string_view folder, std::string_view packName);
    static std::string GetDESName(std::string_view packName);

    std::shared_ptr<PackRead> m_CreateRequest;
    std::string m_DependenciesBy;
    AssetBundleLoadCallBack m_CallBack;
    LoadedABType m_Type;
};
