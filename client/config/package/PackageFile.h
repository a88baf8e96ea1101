#pragma once

#include <memory>
#include <string>
#include <string_view>

class WebRequest;

// A file that lies beside the packs in the application package, as it was put there. On phones only web requests get at
// them, so that is how it is read, though at once.
struct PackageFile {
    explicit PackageFile(std::string_view name);

    std::string Path;
    std::shared_ptr<const WebRequest> Reply;  // done
};
