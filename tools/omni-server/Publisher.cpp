/*
 * Plays the publisher's web service: accounts, sign-in, e-mail binding, rating and a small shop.
 * Answer picks a function by the path, after the Manner has had its chance to spoil the reply. A
 * client first calls Begin, which opens a Start under a new token; later requests name that token,
 * and many are checked against the key kept there. SignIn notes the account in the Start, where
 * BindEmail looks for it. Sell makes orders that TakeReport and Cancel look up. Signatures depend
 * on the exact text of the query, so the order of its fields matters throughout.
 */
#include "tools/omni-server/Publisher.h"

#include "engine/codec/Base64.h"
#include "engine/codec/Digest.h"
#include "engine/codec/Hex.h"

#include <algorithm>
#include <charconv>
#include <initializer_list>

namespace {

constexpr const char *Xml = "application/xml; charset=utf-8", *Html = "text/html; charset=utf-8", *Plain = "text/plain; charset=utf-8";
constexpr const char *PagePath = "/user/module/", *GoodsPath = "/store/getGoodsPay/", *MailPath = "/mail/";

// The client reads its clock once for the signature and once more for the address. So the signed time may be up to 10 ms earlier.
constexpr std::int64_t LongestPauseTicks = 100'000;

// Each item has this price, whatever its key: ListPayMethods shows it, and Sell multiplies it by
// the number of items.
constexpr int PriceCents = 99;
constexpr const char* Currency = "USD";

// Writes the five special characters as numbers, such as "&#38;" for "&", so the result fits into
// element text and quoted attributes alike. Other bytes, UTF-8 included, pass unchanged.
std::string Escape(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        if (std::string_view("&<>\"'").find(c) != std::string_view::npos)
            escaped += "&#" + std::to_string(int(c)) + ";";
        else
            escaped += c;
    }
    return escaped;
}

// The HTTP status stays 200 unless the caller gives another one; the Error element is what tells
// the refusal.
Publisher::Reply Refusal(const std::string& why, int status = 200) { return {status, Xml, "<Error Message=\"" + Escape(why) + "\"/>"}; }
Publisher::Reply WrongSignature() { return Refusal("The signature is wrong.", 403); }

// Title and text are inserted as they are, so a caller has to escape what came from a request, as
// Sell does with the goods.
Publisher::Reply Page(const std::string& title, const std::string& text) {
    return {200, Html, "<!DOCTYPE html>\n<title>" + title + "</title>\n<h1>" + title + "</h1>\n<p>" + text + "</p>\n"};
}

// BindEmail uses 2 when a code was sent, 1 when the address is bound and 3 when it refuses.
Publisher::Reply EmailStatus(int status) { return {200, Plain, "{\"stu\":" + std::to_string(status) + "}"}; }

// The rest is padded to two digits: 5 cents give "0.05", and 297 give "2.97".
std::string Money(int cents) {
    const std::string rest = std::to_string(cents % 100);
    return std::to_string(cents / 100) + (rest.size() < 2 ? ".0" : ".") + rest;
}

// Returns 0 when the text doesn't begin with a number or the number doesn't fit an int. What
// follows the digits is ignored: "12x" is 12.
int Number(const std::string& text) {
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

}  // namespace

struct Publisher::Request {
    std::string Base, Path, Query;

    // The query is decoded before it is split, so values may contain "&" and "=". But the order of the fields is known, and players only
    // type the first ones. So fields are searched from the end.
    std::map<std::string, std::string> Fields(std::initializer_list<const char*> names) const {
        // Names must come in the order of the query. For "account=x&token=y&token=T" and the names
        // account and token, the last "&token=" gives "T", and the account is then all that is
        // left: "x&token=y". A missing field is left out of the map. A field that isn't named
        // stays in the value of the one before it, so callers also name fields that they don't
        // use.
        std::map<std::string, std::string> fields;
        // The added "&" lets the first field be found like the others.
        std::string rest = "&" + Query;
        for (auto name = names.end(); name != names.begin();) {
            const std::string start = "&" + std::string(*--name) + "=";
            if (const size_t at = rest.rfind(start); at != rest.npos) {
                fields[*name] = rest.substr(at + start.size());
                // The field found is cut off, so that the next name, an earlier one, has its value
                // end here.
                rest.resize(at);
            }
        }
        return fields;
    }
    // Returns the value of this field, which has to be the last one of the query.
    std::string Field(const char* name) const { return Fields({name})[name]; }

    bool IsSigned(const std::string& text, const std::string& key, const std::string& sign) const {
        // The address is joined to the key, so a signature made for one path doesn't fit another,
        // even for the same text.
        return Base64::Encode(Digest::HmacSha1(text, key + Base + Path)) == sign;
    }
    // Returns the text that was signed: the query up to its time, and that time or one a little before it; nullopt when the signature
    // is wrong.
    std::optional<std::string> SignedText(const std::string& key, const std::string& beforeTime = "&_=") const {
        const auto fields = Fields({"_", "sign"});
        // Everything before the time is taken as it stands, while the digits behind "&_=" are read
        // as a number that ends at the next "&".
        const size_t time = Query.rfind("&_=");
        std::int64_t ticks = 0;
        if (fields.size() < 2 || std::from_chars(Query.data() + time + 3, Query.data() + Query.size(), ticks).ec != std::errc())
            return {};
        const std::string before = Query.substr(0, time) + beforeTime;
        // For "account=a&_=500&sign=S" this tries "account=a&_=500", then "account=a&_=499" and so
        // on. The text that fits is returned rather than the query's own, since SignOut needs what
        // was really signed.
        for (std::int64_t pause = 0; pause <= LongestPauseTicks; ++pause)
            if (const std::string text = before + std::to_string(ticks - pause); IsSigned(text, key, fields.at("sign")))
                return text;
        return {};
    }
};

std::string Publisher::WithoutToken(const std::string& path) {
    // The slash goes too: "/mail/a@b" becomes "/mail". A path without one of these beginnings
    // comes back whole.
    for (const std::string start : {PagePath, GoodsPath, MailPath})
        if (path.rfind(start, 0) == 0)
            return start.substr(0, start.size() - 1);
    return path;
}

std::optional<Publisher::Reply> Publisher::Answer(const std::string& base, const std::string& path, const std::string& query,
                                                  const Manner& manner) {
    using Function = Reply (*)(Publisher&, const Request&);
    // The map is shared by all publishers, so the functions capture nothing and get the publisher
    // as an argument.
    static const std::map<std::string, Function> functions = {
        {"/init", [](Publisher& self, const Request& request) { return self.Begin(request); }},
        {"/user/getNewAccount", [](Publisher& self, const Request&) { return self.MakeUpAccount(); }},
        {"/user/normalsignup", [](Publisher& self, const Request& request) { return self.SignUp(request); }},
        {"/user/signin", [](Publisher& self, const Request& request) { return self.SignIn(request); }},
        {"/user/signout", [](Publisher& self, const Request& request) { return self.SignOut(request); }},
        {"/user/sendIdentiEmail/bindEmailSave", [](Publisher& self, const Request& request) { return self.BindEmail(request); }},
        {"/user/isRatingReview", [](Publisher& self, const Request& request) { return self.Rate(request); }},
        {"/user/ratingReview", [](Publisher& self, const Request& request) { return self.Rate(request); }},
        {"/store/open", [](Publisher& self, const Request& request) { return self.Sell(request); }},
        {"/store/report", [](Publisher& self, const Request& request) { return self.TakeReport(request); }},
        {"/store/cancel", [](Publisher& self, const Request& request) { return self.Cancel(request); }},
    };
    const auto function = functions.find(path);
    // Only the three paths with something behind them can begin with this. For another path, such
    // as "/init", start is "/init/", which is longer than the path itself. Without a function
    // either, nullopt tells the caller that the address isn't one of these.
    const std::string start = WithoutToken(path) + "/";
    if (function == functions.end() && !path.starts_with(start))
        return {};
    if (manner.Status)  // the request has no effect
        return Reply{*manner.Status, Plain, "Not now, please.\n"};
    // Like a set status, this and the answer code below return before a function runs, so no
    // account, start or order changes.
    if (manner.IsNonsense)
        return Reply{200, Plain, "This is <no XML"};

    const Request request{base, path, query};
    // The refusal takes the form in which each address reports failure: a status for the e-mail, a
    // "microsoft" element for the shop, and an Error element for the rest. The code itself only
    // appears in the message.
    if (manner.Answer) {
        const std::string why = "Not now, please (" + std::to_string(*manner.Answer) + ").";
        if (path == "/user/sendIdentiEmail/bindEmailSave")
            return EmailStatus(3);
        if (path == "/store/open")
            return Reply{200, Xml, "<microsoft><xmlResult>failure</xmlResult><xmlErrorMsg>" + why + "</xmlErrorMsg></microsoft>"};
        return Refusal(why);
    }
    if (function != functions.end())
        return function->second(*this, request);
    const std::string last = path.substr(start.size());
    if (start == GoodsPath)
        return ListPayMethods(request, last);
    // Mail isn't sent anywhere: BindEmail puts it into m_Mail, and it is read at this address.
    // Asking with count first keeps operator[] from adding an entry for each address that is asked
    // for.
    if (start == MailPath)
        return Reply{200, Plain, m_Mail.count(last) ? m_Mail[last] : ""};
    return request.Field("action") == "retrieve" ? Page("Forgotten password", "Ask whoever runs this server.")
                                                 : Page("Terms of Service", "Be kind to monsters.");
}

Publisher::Reply Publisher::Begin(const Request& request) {
    // The device isn't used, but has to be named so that the key ends before it.
    auto fields = request.Fields({"key", "deviceid", "sign"});
    // Here the signed text has no "=" before the time: "key=K&_=500" is signed as "key=K&_500".
    if (!request.SignedText(fields["key"], "&_"))
        return WrongSignature();
    const std::string token = NewSecret();
    // StartOf and the signatures of later requests need the key. BindEmail compares the signature
    // itself.
    m_Starts[token].Key = fields["key"];
    m_Starts[token].Sign = fields["sign"];
    return {200, Xml, "<Start><Payment Url=\"" + Escape(request.Base) + "/store/open\"/><Token Id=\"" + token + "\"/></Start>"};
}

// Only proposes a name and a password; the account exists once SignUp is called with them. The
// counter of the secrets also numbers the names, so with m_Secrets at 0 the first is "guest1001",
// and the password comes from secret 2. Names that are taken are skipped.
Publisher::Reply Publisher::MakeUpAccount() {
    std::string name;
    do
        name = "guest" + std::to_string(1000 + ++m_Secrets);
    while (m_Accounts.count(name));
    return {200, Xml, "<User><Account>" + name + "</Account><Password>" + NewSecret().substr(0, 8) + "</Password></User>"};
}

// Returns null when the token is missing or unknown, or when the appkey isn't the one that the
// start was made with. The time is named so that the appkey ends before it. The result points into
// m_Starts, so what SignIn and SignOut write there lasts.
Publisher::Start* Publisher::StartOf(const Request& request) {
    const auto fields = request.Fields({"token", "appkey", "_"});
    const auto start = fields.count("token") ? m_Starts.find(fields.at("token")) : m_Starts.end();
    return start != m_Starts.end() && fields.count("appkey") && start->second.Key == fields.at("appkey") ? &start->second : nullptr;
}

Publisher::Reply Publisher::SignUp(const Request& request) {
    const Start* const start = StartOf(request);
    if (!start || !request.SignedText(start->Key))
        return WrongSignature();
    auto fields = request.Fields({"account", "password", "token"});
    // The password comes as a digest in Base64, and is stored and later compared by SignIn in this
    // form.
    if (fields["account"].empty() || fields["password"] == Base64::Encode(Hex::Decode(Digest::Of(""))))
        return Refusal("Please choose a name and a password.");
    if (m_Accounts.count(fields["account"]))
        return Refusal("Somebody else has this name already.");
    // Counted before the account is added, so the first one gets 100001.
    const std::string id = std::to_string(100'000 + m_Accounts.size() + 1);
    m_Accounts[fields["account"]] = {id, fields["password"], ""};
    // This token is not kept; the one that a Start remembers is made by SignIn.
    return {200, Xml, "<User><Id>" + id + "</Id><Token>" + NewSecret() + "</Token></User>"};
}

Publisher::Reply Publisher::SignIn(const Request& request) {
    Start* const start = StartOf(request);
    const auto text = start ? request.SignedText(start->Key) : std::nullopt;
    if (!text)
        return WrongSignature();
    // Kept before the password is checked, so that a sign-out signed with the text of a refused
    // sign-in fits as well.
    start->SignInTexts.push_back(*text);
    auto fields = request.Fields({"account", "password", "token"});
    const auto account = m_Accounts.find(fields["account"]);
    if (account == m_Accounts.end() || account->second.PasswordDigest != fields["password"])
        return Refusal("There is no such account, or its password is another one.");
    // From here on, BindEmail knows whose address it binds. Another sign-in with the same start
    // replaces account and player token.
    start->Account = account->first;
    start->PlayerToken = NewSecret();
    return {200, Xml,
            "<User Account=\"" + Escape(account->first) + "\" BindEmail=\"" + (account->second.Email.empty() ? "False" : "True") +
                "\"><Id>" + account->second.Id + "</Id><Token>" + start->PlayerToken + "</Token></User>"};
}

// The signature of a sign-out is made from the text of an earlier sign-in request, and not from its own query. Each panel of the client
// takes its own latest sign-in, so any sign-in of this start may fit. A panel that has sent none sends "_" as the signature.
Publisher::Reply Publisher::SignOut(const Request& request) {
    Start* const start = StartOf(request);
    const std::string sign = request.Field("sign");
    const auto isSigned = [&](const std::string& text) { return request.IsSigned(text, start->Key, sign); };
    // The test for null has to come first, since isSigned reads the key through start.
    if (!start || (sign != "_" && std::ranges::none_of(start->SignInTexts, isSigned)))
        return WrongSignature();
    // BindEmail then finds no account, as SignUp gives none an empty name. The sign-in texts stay,
    // so another panel can still sign out.
    start->Account.clear();
    start->PlayerToken.clear();
    return {200, Xml, "<User/>"};
}

// At the first request, the publisher sends a code to the e-mail address. The second one brings the code back, and the address is bound
// to the account.
Publisher::Reply Publisher::BindEmail(const Request& request) {
    auto fields = request.Fields({"email", "code", "token", "_", "sign"});
    const auto start = m_Starts.find(fields["token"]);
    // This request carries the signature of the start request, so it is compared with the kept one
    // and not computed.
    if (start == m_Starts.end() || start->second.Sign != fields["sign"])
        return {403, Plain, "The signature is wrong."};
    if (!fields.count("code")) {
        // Without a code, the address is followed by "flag", which would otherwise be part of its
        // value. So the fields are read again with that name as the end.
        const std::string email = request.Fields({"email", "flag"})["email"];
        if (email.find('@') == email.npos)
            return EmailStatus(3);
        start->second.Email = email;
        // A new request overwrites address and code, so only the latest code counts.
        start->second.Code = NewSecret().substr(0, 6);
        m_Mail[email] = "Your code: " + start->second.Code + "\n";
        return EmailStatus(2);
    }
    const auto account = m_Accounts.find(start->second.Account);
    // The test for an empty code matters: the code is cleared after use, and a request with
    // "code=" would match it then. The address has to be the one that the code was made for.
    if (account == m_Accounts.end() || start->second.Code.empty() || fields["code"] != start->second.Code ||
        fields["email"] != start->second.Email)
        return EmailStatus(3);
    account->second.Email = fields["email"];
    start->second.Code.clear();
    return EmailStatus(1);
}

Publisher::Reply Publisher::Rate(const Request& request) const {
    auto fields = request.Fields({"token", "appkey", "customerkey", "sign"});
    // The signed text lacks two of the equals signs and has no time:
    // "token=T&appkey=K&customerkey=C" is signed as "token=T&appkeyK&customerkeyC". Both rating
    // addresses come here, but their signatures differ, since the path is part of the key.
    const std::string text = "token=" + fields["token"] + "&appkey" + fields["appkey"] + "&customerkey" + fields["customerkey"];
    if (!request.IsSigned(text, fields["appkey"], fields["sign"]))
        return WrongSignature();
    return {200, Xml, "<Rating/>"};
}

Publisher::Reply Publisher::ListPayMethods(const Request& request, const std::string& token) const {
    if (!m_Starts.count(token))
        return Refusal("Nobody has started with this token.", 403);
    struct Method {
        const char *Name, *Type;
    };
    const auto icon = [&](const std::string& name) { return Escape(request.Base) + "/store/icons/" + name + ".png"; };
    std::string list;
    // The second text is the payment type. Sell makes an order only for "S" and shows a page for
    // the others.
    for (const Method& method : {Method{"Card", "C"}, {"Microsoft", "S"}, {"Phone", "P"}, {"Voucher", "V"}, {"Transfer", "T"}})
        list += std::string("<Method Name=\"") + method.Name + "\" Icon=\"" + icon(method.Name) + "\" PaymentType=\"" + method.Type +
                "\" PaymentCode=\"" + method.Name + "\" PaymentCountry=\"US\"/>";
    // It has to be the last field of the query, and comes from the client, so it is escaped for
    // the attribute.
    const std::string key = Escape(request.Field("goodskey"));
    return {200, Xml,
            "<ROOT><Goods Id=\"1\" Key=\"" + key + "\"><Price>$" + Money(PriceCents) + "</Price></Goods><List>" + list +
                "</List><OtherPayment Id=\"" + icon("Other") + "\" Num=\"4\"/></ROOT>"};
}

// Returns a page for the browser. For payment in the Microsoft Store, returns an order instead, which the client reports when it is paid.
Publisher::Reply Publisher::Sell(const Request& request) {
    // Comment, callback and some others aren't used, but mark where the values before them end.
    auto fields =
        request.Fields({"comment", "callback", "token", "Sign", "paymenttype", "paymentcode", "paymentcountry", "goodskey", "goodsnum"});
    if (!m_Starts.count(fields["token"]))
        return Refusal("Nobody has started with this token.", 403);
    const int count = Number(fields["goodsnum"]);
    const std::string goods = Escape(fields["goodskey"]), amount = Money(PriceCents * count);
    // Other ways of payment end with this page, and no order is kept for them.
    if (fields["paymenttype"] != "S")
        return Page("Thank you!", std::to_string(count) + " × " + goods + " for $" + amount);
    // A count that can't be read is 0 and ends here too. The largest order, 1000 items, comes to
    // "990.00".
    if (count < 1 || count > 1000)
        return Reply{200, Xml, "<microsoft><xmlResult>failure</xmlResult><xmlErrorMsg>Nothing was chosen.</xmlErrorMsg></microsoft>"};
    const std::string order = "order" + std::to_string(m_Orders.size() + 1), secret = NewSecret();
    // TakeReport needs both: the amount and the digest of the secret are part of the text that the
    // client signs. The secret reaches the client as secretKey below.
    m_Orders[order] = {amount, secret};
    return {200, Xml,
            "<microsoft><xmlResult>success</xmlResult><productId>" + goods + "</productId><orderKey>" + order + "</orderKey><amount>" +
                amount + "</amount><currencyCode>" + Currency + "</currencyCode><description>" + std::to_string(count) + " × " + goods +
                "</description><notifyUrl>" + Escape(request.Base) + "/store/report</notifyUrl><returnUrl>" + Escape(request.Base) +
                "/store/cancel?orderkey=" + order + "</returnUrl><secretKey>" + secret + "</secretKey></microsoft>"};
}

Publisher::Reply Publisher::TakeReport(const Request& request) {
    auto fields = request.Fields({"orderkey", "transactionid", "amount", "description", "currencycode", "status", "version", "sign"});
    const auto order = m_Orders.find(fields["orderkey"]);
    if (order == m_Orders.end())
        return {404, Plain, "There is no such order."};
    // Amount and currency come from this side and not from the report, and the status is fixed, so
    // a signature made for another amount or status doesn't fit. For two items the text begins
    // "microsoft|1.98|USD|".
    const std::string text = "microsoft|" + order->second.Amount + "|" + Currency + "|" + fields["transactionid"] + "|Succeeded|" +
                             Digest::Of(order->second.Secret);
    if (Digest::Of(text) != fields["sign"])
        return {403, Plain, "The signature is wrong."};
    return {200, Plain, "success"};
}

Publisher::Reply Publisher::Cancel(const Request& request) {
    // erase returns how many orders it removed, so cancelling the same one again gets 404. The key
    // is the only field of the address that Sell gives as returnUrl.
    return m_Orders.erase(request.Field("orderkey")) ? Reply{200, Plain, "cancelled"} : Reply{404, Plain, "There is no such order."};
}

// Returns a text that occurs nowhere else, so that a log can be searched for it. In every run, the same sequence of requests gets the same
// secrets.
std::string Publisher::NewSecret() { return Digest::Of("secret" + std::to_string(++m_Secrets)); }
