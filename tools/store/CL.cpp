// Stands in for the Microsoft Store. Every purchase succeeds, and so does every rating, unless the environment variables CL_PURCHASE,
// CL_REPORT and CL_RATING have other results. Results of purchases and reports are only there when the game asks for the second time.
// CL_CALLS names a file that gets a line for each request.

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <string>

namespace {

struct Id {
    std::uint32_t First;
    std::uint16_t Second, Third;
    std::uint8_t Rest[8];
};

void Note(const std::string& line) {
    if (const char* const file = std::getenv("CL_CALLS"))
        std::ofstream(file, std::ios::app) << line << '\n';
}

std::string ToText(const char* text) { return text ? text : "-"; }

// The result of a request that takes its time.
class Result {
public:
    Result(const char* setting, const char* usual) : m_Setting(setting), m_Usual(usual) {}

    void Begin() { m_Questions = 0; }
    void Reset() { m_Questions = Never; }
    // Returns null until the second call after Begin, then the result, which the caller has to free.
    char* Get() {
        if (m_Questions == Never || ++m_Questions < 2)
            return nullptr;
        const char* const wanted = std::getenv(m_Setting);
        return strdup(wanted ? wanted : m_Usual);
    }

private:
    static constexpr int Never = -1;

    const char *m_Setting, *m_Usual;
    int m_Questions = Never;
};

Result s_Purchase{"CL_PURCHASE", "Succeeded"}, s_Report{"CL_REPORT", "Succeeded"};

}  // namespace

extern "C" {

char* PurchaseConsumable(const char* product, const char* description, const char* more) {
    Note("purchase " + ToText(product) + " " + ToText(description) + " [" + ToText(more) + "]");
    s_Purchase.Begin();
    return strdup("started");
}

char* GetPurchaseResult() { return s_Purchase.Get(); }
void ResetPurchaseResult() { s_Purchase.Reset(); }

void ReportConsumableFulfillment(const char* product, std::uint32_t quantity, Id id) {
    char text[37];
    std::snprintf(text, sizeof text, "%08x-%04x-%04x-%02x%02x-%02x%02x%02x%02x%02x%02x", id.First, id.Second, id.Third, id.Rest[0],
                  id.Rest[1], id.Rest[2], id.Rest[3], id.Rest[4], id.Rest[5], id.Rest[6], id.Rest[7]);
    Note("fulfil " + ToText(product) + " " + std::to_string(quantity) + " " + text);
    s_Report.Begin();
}

char* GetReportResult() { return s_Report.Get(); }
void ResetReportResult() { s_Report.Reset(); }

void ShowRatingReview() { Note("rate"); }

char* GetRatingResult() {
    const char* const wanted = std::getenv("CL_RATING");
    return strdup(wanted ? wanted : "success");
}
}
