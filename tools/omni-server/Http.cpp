/*
 * Answers HTTP requests with files, with the replies of the site's Accounts and Store, or with an
 * echo of what was posted. OnInput takes one request out of Input, finds the manner for its path,
 * makes a Reply and gives it to Begin, at once or after a delay. Begin bends the reply to the
 * manner and sends it, and End finishes it. m_IsAnswering is set from OnInput until End, which
 * keeps the replies in the order of the requests. End then closes the connection or has OnInput
 * look at the input that is waiting.
 */
#include "tools/omni-server/Http.h"

#include "engine/base/Json.h"
#include "engine/base/Text.h"

#include <fcntl.h>

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <optional>

namespace {

constexpr size_t LongestHead = 64 * 1024;
constexpr std::string_view AccountsPath = "/accounts/";
// A body is gathered in memory as a whole, so the announced length is checked before the wait for
// it.
constexpr size_t LongestBody = 64 * 1024 * 1024;

// A manner can set a status that isn't listed, and the status line gets a phrase even then.
const char* Phrase(int status) {
    switch (status) {
    case 200: return "OK";
    case 206: return "Partial Content";
    case 302: return "Found";
    case 304: return "Not Modified";
    case 400: return "Bad Request";
    case 401: return "Unauthorized";
    case 403: return "Forbidden";
    case 404: return "Not Found";
    case 405: return "Method Not Allowed";
    case 408: return "Request Timeout";
    case 411: return "Length Required";
    case 413: return "Content Too Large";
    case 416: return "Range Not Satisfiable";
    case 429: return "Too Many Requests";
    case 431: return "Request Header Fields Too Large";
    case 500: return "Internal Server Error";
    case 502: return "Bad Gateway";
    case 503: return "Service Unavailable";
    case 504: return "Gateway Timeout";
    default: return "Other";
    }
}

// The extension is compared with its dot and its case, so "a.PNG" is an octet-stream.
const char* TypeOf(const std::string& path) {
    static const std::map<std::string, const char*> types = {
        {".css", "text/css; charset=utf-8"},
        {".html", "text/html; charset=utf-8"},
        {".jpg", "image/jpeg"},
        {".js", "text/javascript"},
        {".json", "application/json"},
        {".lua", "text/plain; charset=utf-8"},
        {".png", "image/png"},
        {".txt", "text/plain; charset=utf-8"},
        {".xml", "application/xml"},
    };
    const auto type = types.find(std::filesystem::path(path).extension().string());
    return type == types.end() ? "application/octet-stream" : type->second;
}

// Takes nothing but digits: "12" is 12, while "", "+12", "12a" and numbers beyond 64 bits give
// nullopt.
std::optional<uint64_t> ToNumber(std::string_view text) {
    uint64_t number = 0;
    const auto [rest, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || rest != text.data() + text.size())
        return {};
    return number;
}

// Returns the text without its percent-encoding, or nullopt when it is badly encoded.
std::optional<std::string> Decode(std::string_view text) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char code = text[i];
        if (code == '%') {
            const char* digits = text.data() + i + 1;
            // Both digits must be there and be hexadecimal: "%41" is "A", while "%4" at the end
            // and "%4x" fail. A plus sign stays a plus sign.
            if (i + 2 >= text.size() || std::from_chars(digits, digits + 2, code, 16).ptr != digits + 2)
                return {};
            i += 2;
        }
        decoded += char(code);
    }
    return decoded;
}

std::string HttpDate(time_t time) {
    char text[64];
    tm parts{};
    strftime(text, sizeof text, "%a, %d %b %Y %H:%M:%S GMT", gmtime_r(&time, &parts));
    return text;
}

// Knows just the form that HttpDate writes. An absent header arrives as empty text and gives
// nullopt.
std::optional<time_t> ParseHttpDate(const std::string& text) {
    tm parts{};
    const char* end = strptime(text.c_str(), "%a, %d %b %Y %H:%M:%S GMT", &parts);
    if (!end || *end)
        return {};
    return timegm(&parts);
}

struct Range {
    uint64_t First;
    uint64_t Size;
};

// Returns the part of a file that a Range header asks for, or nullopt for a header that may be ignored: other units, several ranges, no
// range at all. The part has Size 0 when the file has no such bytes.
std::optional<Range> ParseRange(const std::string& header, uint64_t size) {
    const size_t dash = header.find('-');
    if (header.rfind("bytes=", 0) != 0 || dash == std::string::npos)
        return {};
    const std::string from = header.substr(6, dash - 6);
    const std::string to = header.substr(dash + 1);
    const auto first = ToNumber(from);
    const auto last = ToNumber(to);
    // Ignores a side that is there but no number, two empty sides, and an end before the start.
    // Several ranges fail here as well: in "bytes=0-4,10-14", the text after the first dash is
    // "4,10-14".
    if ((!from.empty() && !first) || (!to.empty() && !last) || (!first && !last) || (first && last && *last < *first))
        return {};
    // A file of 300 bytes is then sent whole, with First 0 and Size 300.
    if (!first)   // "bytes=-500" asks for the last 500 bytes
        return Range{size - std::min(size, *last), std::min(size, *last)};
    if (*first >= size)
        return Range{size, 0};
    // The last byte is included, hence the 1: "bytes=100-199" has Size 100. An end beyond the file
    // is clipped: of 1000 bytes, "bytes=900-2000" gets the last 100.
    return Range{*first, last ? std::min(*last, size - 1) - *first + 1 : size - *first};
}

// Reads those words of an address's query that ask for a manner, such as "delay=0.5". All others are the client's own.
void ReadManner(std::string_view query, Manner& manner) {
    while (!query.empty()) {
        const std::string_view field = query.substr(0, query.find('&'));
        // Removes the "&" along with the field. The last field has none, and remove_prefix mustn't
        // take more than there is.
        query.remove_prefix(std::min(field.size() + 1, query.size()));
        const size_t equals = field.find('=');
        if (equals != std::string_view::npos) {
            const std::string_view value = field.substr(equals + 1);
            manner.Set(field.substr(0, equals), Decode(value).value_or(std::string(value)));
        }
    }
}

// Removes the "patch_url" from a list of servers. Any other text stays as it is.
std::string WithoutPatchUrl(std::string list) try {
    Json json = Json::Parse(list);
    return json.IsObject() && json.Remove("patch_url") ? json.WriteIndented() : list;
} catch (const JsonError&) {
    return list;
}

}  // namespace

// The name has to be in lower case, as ReadHead stores it. A missing header looks like an empty
// one, so ReadRequest asks Headers itself where the difference counts.
std::string HttpConnection::Request::Header(const std::string& name) const {
    const auto header = Headers.find(name);
    return header == Headers.end() ? "" : header->second;
}

void HttpConnection::OnInput() {
    Request request;
    // Requests are answered one at a time: later ones wait in Input until the present reply is over.
    if (m_IsAnswering || !ReadRequest(request))
        return;
    m_IsAnswering = true;
    Manner manner = m_Site.Exceptions.Find(request.Path);
    Reply reply;
    // Queries to the publisher have fields of their own, so they can't ask for a manner.
    if (auto answer = AnswerAsPublisher(request, manner))
        reply = std::move(*answer);
    else
        try {
            // The query is read after the answer is made, so its words change only how Begin sends
            // it.
            reply = Answer(request, manner);
            ReadManner(request.Query, manner);
        } catch (const std::invalid_argument& error) {
            // Drops what was read of the manner until then, so the 400 goes out at once and
            // unaltered.
            manner = {};
            reply = Failure(400, error.what());
        }
    // During a delay m_IsAnswering stays set, so further requests wait. The delayed call has its
    // own copies of the request, manner and reply.
    if (manner.Delay == Time(0))
        Begin(request, manner, std::move(reply));
    else
        After(manner.Delay, [=, this] { Begin(request, manner, reply); });
}

// Takes the next request out of Input once it is complete. One that can't be understood is answered right here.
bool HttpConnection::ReadRequest(Request& request) {
    // When there are only line ends, the position is npos and Input becomes empty.
    Input.erase(0, Input.find_first_not_of("\r\n"));   // some clients end a form with an extra line
    const size_t end = Input.find("\r\n\r\n");
    int failure = 0;
    size_t length = 0;
    // A head that is too long fails even before its end has arrived; otherwise Input would grow
    // while waiting for it.
    if (end == std::string::npos ? Input.size() > LongestHead : end > LongestHead) {
        failure = 431;
    } else if (end == std::string::npos) {
        return false;
    } else {
        // The 2 keeps the line end of the last header, so that ReadHead finds one after every
        // line.
        failure = ReadHead(Input.substr(0, end + 2), request);
        // No header means no body. Two such headers were joined to a text like "5, 5", which is no
        // number and leads to 400.
        const auto announced = ToNumber(request.Headers.count("content-length") ? request.Header("content-length") : "0");
        length = announced.value_or(0);
        // Only bodies of an announced length can be read here, so a chunked one is refused.
        if (!failure && request.Headers.count("transfer-encoding"))
            failure = 411;
        else if (!failure && !announced)
            failure = 400;
        else if (!failure && length > LongestBody)
            failure = 413;
    }
    if (failure) {
        request.KeepAlive = false;   // where the next request would begin is anyone's guess
        Begin(request, {}, Failure(failure));
        return false;
    }
    // Until the body is complete, Input stays as it is and the head is read anew with each
    // arrival. m_HasSaidContinue makes sure that the client is told to continue only once for a
    // request.
    if (Input.size() < end + 4 + length) {
        if (!m_HasSaidContinue && ToLower(request.Header("expect")) == "100-continue") {
            Send(Bytes::Of("HTTP/1.1 100 Continue\r\n\r\n"));
            m_HasSaidContinue = true;
        }
        return false;
    }
    m_HasSaidContinue = false;
    request.Body = Input.substr(end + 4, length);
    Input.erase(0, end + 4 + length);
    return true;
}

// Status of the failure when the head of a request makes no sense, else 0.
int HttpConnection::ReadHead(const std::string& head, Request& request) {
    size_t lineEnd = head.find("\r\n");
    const std::string line = head.substr(0, lineEnd);
    const size_t afterMethod = line.find(' ');
    const size_t afterTarget = line.rfind(' ');
    // The positions are equal when the line has one space or none. With none both are npos, and
    // compare would throw, so this test comes first.
    if (afterTarget == afterMethod || line.compare(afterTarget, 8, " HTTP/1.") != 0)
        return 400;
    request.Method = line.substr(0, afterMethod);
    std::string target = line.substr(afterMethod + 1, afterTarget - afterMethod - 1);
    // Without a question mark this is the size of the target: the address is all of it, and the
    // query is empty.
    const size_t question = std::min(target.find('?'), target.size());
    request.Query = target.substr(std::min(question + 1, target.size()));
    request.Address = target.substr(0, question);
    const auto path = Decode(request.Address);
    // Find needs the leading slash to match its folders. A NUL is refused because open would take
    // the path to end there.
    if (!path || path->empty() || path->front() != '/' || path->find('\0') != std::string::npos)
        return 400;
    request.Path = *path;

    for (size_t start = lineEnd + 2; start < head.size(); start = lineEnd + 2) {
        lineEnd = head.find("\r\n", start);
        const std::string header = head.substr(start, lineEnd - start);
        const size_t colon = header.find(':');
        if (colon == std::string::npos || colon == 0)
            return 400;
        std::string& value = request.Headers[ToLower(header.substr(0, colon))];
        // A header that occurs again is added to the first one, as in a list: "a" and "b" become
        // "a, b".
        value += (value.empty() ? "" : ", ") + std::string(Trim(header.substr(colon + 1)));
    }
    const std::string connection = ToLower(request.Header("connection"));
    // The line ends with the minor version. HTTP/1.0 closes unless asked to keep the connection,
    // HTTP/1.1 keeps it unless asked to close.
    request.KeepAlive = line.back() == '0' ? connection == "keep-alive" : connection != "close";
    return 0;
}

HttpConnection::Reply HttpConnection::Answer(const Request& request, const Manner& manner) const {
    // Has to come before the echo, which takes any other POST.
    if (request.Method == "POST" && request.Path.rfind(AccountsPath, 0) == 0) {
        Reply reply;
        reply.Type = "application/json";
        reply.Body = Bytes::Of(m_Site.Accounts.Answer(request.Path.substr(AccountsPath.size()), manner));
        return reply;
    }
    if (request.Method == "POST") {
        Reply echo;
        echo.Type = request.Header("content-type");
        echo.Body = Bytes::Of(request.Body);
        return echo;
    }
    if (request.Method == "GET" || request.Method == "HEAD")
        return AnswerWithFile(request);
    Reply refusal = Failure(405);
    refusal.Headers = "Allow: GET, HEAD, POST\r\n";
    return refusal;
}

// nullopt means that the request isn't for the publisher, and OnInput then turns to Answer.
std::optional<HttpConnection::Reply> HttpConnection::AnswerAsPublisher(const Request& request, const Manner& manner) const {
    if (request.Method != "GET")
        return {};
    const std::string query = Decode(request.Query).value_or(request.Query);
    auto answer = m_Site.Store.Answer("http://" + request.Header("host"), request.Path, query, manner);
    if (!answer)
        return {};
    Reply reply;
    reply.Status = answer->Status;
    reply.Type = answer->Type;
    reply.Body = Bytes::Of(std::move(answer->Text));
    return reply;
}

// The first folder that has a regular file of this path wins, so it hides those in later folders.
// The file is returned open, with facts from the same descriptor, so they fit its content even
// when the path gets another file meanwhile.
HttpConnection::FoundFile HttpConnection::Find(const std::string& path) const {
    for (const Site::Folder& folder : m_Site.Folders) {
        // The added slash keeps "/assets2/a.png" out of a folder at "/assets".
        if (path.rfind(folder.Below + "/", 0) != 0)
            continue;
        // The rest of the path begins with its slash: with "/assets" at "/srv/packs",
        // "/assets/a.png" becomes "/srv/packs/a.png".
        FoundFile found{.Path = folder.Path + path.substr(folder.Below.size())};
        // Without O_NONBLOCK, opening a named pipe would wait for a writer. The check for a
        // regular file then passes over it.
        const int number = open(found.Path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
        if (number < 0)
            continue;
        found.File = std::make_shared<Descriptor>(number);
        if (fstat(number, &found.Facts) == 0 && S_ISREG(found.Facts.st_mode))
            return found;
    }
    return {};
}

HttpConnection::Reply HttpConnection::AnswerWithFile(const Request& request) const {
    // An absolute path never leads above its root once it is in normal form.
    const std::string path = std::filesystem::path(request.Path).lexically_normal().string();
    const FoundFile found = Find(path);
    if (!found.File)
        return Failure(404);
    if (!m_Site.GameServer.empty() && std::filesystem::path(path).filename() == "server_list.json")
        return ServerList(path, found.Path);

    const uint64_t size = uint64_t(found.Facts.st_size);
    const timespec& time = found.Facts.st_mtim;
    // Size and time of change stand for the content, which needn't be read for it.
    const std::string tag = "\"" + std::to_string(size) + "-" + std::to_string(time.tv_sec) + "." + std::to_string(time.tv_nsec) + "\"";
    const std::string changed = HttpDate(time.tv_sec);
    Reply reply;
    reply.Type = TypeOf(path);
    reply.Headers = "Accept-Ranges: bytes\r\nETag: " + tag + "\r\nLast-Modified: " + changed + "\r\n";

    const std::string knownTags = request.Header("if-none-match");
    const auto knownDate = ParseHttpDate(request.Header("if-modified-since"));
    // The date counts only when the client sends no tags. It has whole seconds, so it is compared
    // with tv_sec alone.
    if (knownTags.empty() ? knownDate && time.tv_sec <= *knownDate : knownTags == "*" || knownTags.find(tag) != std::string::npos) {
        reply.Status = 304;
        return reply;
    }

    reply.Body = Bytes::Of(found.File, size);
    const std::string condition = request.Header("if-range");
    const auto range = ParseRange(request.Header("range"), size);
    // With If-Range, a part is sent only if the client's copy is of the present version. Otherwise
    // the whole file goes out with 200, so that parts of two versions don't get mixed.
    if (range && (condition.empty() || condition == tag || condition == changed)) {
        if (range->Size == 0) {
            Reply refusal = Failure(416);
            refusal.Headers = "Content-Range: bytes */" + std::to_string(size) + "\r\n";
            return refusal;
        }
        reply.Status = 206;
        reply.Headers += "Content-Range: bytes " + std::to_string(range->First) + "-" + std::to_string(range->First + range->Size - 1) +
                         "/" + std::to_string(size) + "\r\n";
        // Take cuts bytes off the front and returns them. For a range with First 100 and Size 50,
        // the first call drops bytes 0 to 99 and the second keeps 100 to 149.
        reply.Body.Take(range->First);
        reply.Body = reply.Body.Take(range->Size);
    }
    return reply;
}

// The list gets the address of this game server, whose port may be another one each time. So clients mustn't cache the list.
HttpConnection::Reply HttpConnection::ServerList(const std::string& path, const std::string& file) const {
    constexpr std::string_view place = "{game}";
    std::ifstream input(file, std::ios::binary);
    std::string text{std::istreambuf_iterator<char>(input), {}};
    // Without a "patch_url", clients get the packs from this server. The address in "patch_url" is for players: it may have no packs yet.
    const std::string packs = std::filesystem::path(path).replace_filename("assets");
    // For "/s1/server_list.json", a folder at "/s1/assets" shows that this server has the packs.
    if (std::ranges::any_of(m_Site.Folders, [&](const Site::Folder& folder) { return folder.Below == packs; }))
        text = WithoutPatchUrl(std::move(text));
    // The search goes on behind the inserted address, so it would end even if the address
    // contained the placeholder.
    for (size_t at = 0; (at = text.find(place, at)) != std::string::npos; at += m_Site.GameServer.size())
        text.replace(at, place.size(), m_Site.GameServer);
    Reply reply;
    reply.Type = TypeOf(path);
    reply.Headers = "Cache-Control: no-store\r\n";
    reply.Body = Bytes::Of(text);
    return reply;
}

HttpConnection::Reply HttpConnection::Failure(int status, const std::string& reason) {
    Reply reply;
    reply.Status = status;
    reply.Type = "text/plain; charset=utf-8";
    reply.Body = Bytes::Of((reason.empty() ? Phrase(status) : reason) + "\n");
    return reply;
}

void HttpConnection::Begin(const Request& request, const Manner& manner, Reply reply) {
    // A redirect replaces the whole reply, and the settings below then apply to it: with a Status
    // of 301, the Location goes out with 301.
    if (!manner.Redirect.empty()) {
        reply = Failure(302);
        reply.Headers = "Location: " + manner.Redirect + "\r\n";
    }
    if (manner.Status)
        reply.Status = *manner.Status;
    if (!manner.Type.empty())
        reply.Type = manner.Type;
    // Only names the encoding. The bytes of the body stay as they are.
    if (!manner.Encoding.empty())
        reply.Headers += "Content-Encoding: " + manner.Encoding + "\r\n";

    // Without the query, which may contain credentials.
    Log(request.Method, Publisher::WithoutToken(request.Address), reply.Status, reply.Body.Size);
    // Status 0 means no reply at all: the connection closes without a head.
    m_IsLastReply = !request.KeepAlive || reply.Status == 0;
    if (reply.Status == 0)
        return End();

    // Without a Date header: a wall clock would make two runs differ.
    std::string head = "HTTP/1.1 " + std::to_string(reply.Status) + " " + Phrase(reply.Status) + "\r\n" + reply.Headers;
    // HTTP allows no body with these two, so they get neither a length nor a type.
    const bool hasBody = reply.Status != 304 && reply.Status != 204;
    if (hasBody) {
        head += "Content-Length: " + std::to_string(reply.Body.Size) + "\r\n";
        if (!reply.Type.empty())
            head += "Content-Type: " + reply.Type + "\r\n";
    }
    if (!request.KeepAlive)
        head += "Connection: close\r\n";
    Send(Bytes::Of(head + "\r\n"));

    // HEAD gets the same head as GET, with the length of the body that is left out.
    Bytes body = hasBody && request.Method != "HEAD" ? reply.Body : Bytes();
    // The head has already announced the full length. With 1000 bytes and a Cut of 300, the client
    // gets 300 and then the end of the connection, which has to close, since another reply would
    // pass for the missing bytes.
    if (manner.Cut && *manner.Cut < body.Size) {
        body = body.Take(*manner.Cut);
        m_IsLastReply = true;
    }
    // Leaves the connection open but silent after these bytes: End returns early, m_IsAnswering
    // stays set, and later requests get no reply.
    if (manner.Mute) {
        body = body.Take(*manner.Mute);
        m_IsMute = true;
    }
    if (manner.Rate > 0)
        return SendSlowly(std::move(body), manner.Rate);
    Send(std::move(body));
    End();
}

// Sends the body at this rate: in a hundred pieces a second, or byte by byte at a low rate.
void HttpConnection::SendSlowly(Bytes body, uint64_t rate) {
    if (body.Size == 0)
        return End();
    // A rate of 5000 gives 50 bytes every 0.01 seconds. For a rate of 20 the division gives 0, so
    // it is one byte every 0.05 seconds.
    const uint64_t size = std::min(body.Size, std::max<uint64_t>(rate / 100, 1));
    // The pause comes before each piece, the first one included. The lambda is mutable because
    // Take shortens its copy of the body, which then goes on to the next round.
    After(Seconds(double(size) / double(rate)), [this, body, size, rate]() mutable {
        Send(body.Take(size));
        SendSlowly(std::move(body), rate);
    });
}

void HttpConnection::End() {
    if (m_IsMute)
        return;
    m_IsAnswering = false;
    // OnInput left alone what arrived during the reply, so it is called again for it. That goes
    // through After, so that a row of waiting requests doesn't nest ever deeper calls.
    if (m_IsLastReply)
        Close();
    else if (!Input.empty())
        After(Time(0), [this] { OnInput(); });
}
