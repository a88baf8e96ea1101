#pragma once

#include <memory>
#include <string>
#include <string_view>

class WebRequest;

// Reads a file that lies beside the packs in the application package. On phones only web requests can read there, so this makes one and
// waits for it.
struct PackageFile {
    explicit PackageFile(std::string_view name);

    std::string Path;
    std::shared_ptr<const WebRequest> Reply;  // done
};
