#pragma once

#include <memory>
#include <string>
#include <string_view>

struct WebLogin;
class WebRequest;
template <class T> class Class;

// Lets scripts upload a text to an FTP server, and download one into the log. Errors of a transfer are only logged.
class FTPTool {
public:
    // One upload under way.
    struct FtpState {
        std::shared_ptr<WebRequest> Ftp;
        std::shared_ptr<const std::string> Bytes;
    };

    // Sets the account for all later requests. Before the first call, it is the one in the build's settings (ClientConfig).
    static void SetUsrPwd(std::string_view name, std::string_view password);

    // Stores a text under an address such as "ftp://files.example/reports/today.txt", whose folder has to exist. Throws FormatError for
    // any other address.
    static void UploadStr(std::string_view url, std::string_view content);  // with TLS, while the game goes on
    static void UploadAsync(std::string_view url, std::shared_ptr<const std::string> payload);
    static void Upload(std::string_view url, std::shared_ptr<const std::string> payload);  // in the clear, and the game waits

    // Logs the text behind an address of ftp, ftps, http or https. The game waits.
    static void Download(std::string_view url);

private:
    static const Class<FTPTool> s_Class;

    static std::shared_ptr<const WebLogin>& Credentials();
    static void Watch(const std::shared_ptr<const FtpState>& state);
    static void OnUploadResponse(const FtpState& state);
};
