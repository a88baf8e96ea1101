/*
 * Runs FTPTool, mostly from Lua, against server processes on this machine, and checks the files in
 * their store and the lines in the log. Serve writes the rules for a server's behaviour, starts it
 * and gives its address to the scripts as `site`. UploadStr works in the background and needs
 * frames from Loop before its result can be checked, while a download has ended when Run returns.
 * News empties the log, so an expectation covers only what happened since the last call.
 */
#include "client/tools/FTPTool.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/device/Folders.h"
#include "engine/pack/Resources.h"
#include "engine/web/WebLogin.h"
#include "engine/web/WebRequest.h"
#include "tests/Fuzz.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"
#include "tests/script/ScriptFixture.h"
#include "tests/tools/ServerProcess.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <memory>
#include <random>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::MatchesRegex;

namespace {

// Scripts, and an FTP server on this machine, which Serve starts. The server knows the account from ClientConfig, and has a certificate
// that the phone trusts.
class FtpTool : public ScriptFixture {
protected:
    // The members are made before this body runs, so the store's path and the packed account can
    // be used here. Only the path of the certificate is set, since no server runs yet.
    FtpTool() {
        Resources::Open(m_Content.Out());
        Files::MakeFolder(Store + "/reports");
        Trust(Folders::Persistent() + "/certificate");
    }

    // Changes one field in a copy of the profile and sets the copy as a whole, so the rest of the
    // phone stays as it was.
    void Trust(const std::string& file) {
        DeviceProfile phone = Device::Profile();
        phone.TrustedCertificate = file;
        Device::SetProfile(phone);
    }

    void Serve(const std::string& rules = "") {
        // The rules have to be in the file before the server starts. A former server is destroyed
        // only after the new one has been made, so both exist for a moment. Port 0 allows this:
        // each gets a free port, and FtpPort tells which.
        Files::Write(Folders::Persistent() + "/rules", rules);
        Server = std::make_unique<ServerProcess>(std::vector<std::string>{
            "--ftp", "0", "--store", Store, "--login", "ann:dew", "--certificate", Folders::Persistent() + "/certificate", "--rules",
            Folders::Persistent() + "/rules", Store});
        Run("site = 'ftp://127.0.0.1:" + std::to_string(Server->FtpPort) + "/'");
    }

    // What was logged since the last call.
    std::vector<std::string> News() {
        // Exchanging the log for an empty one is what makes the next call begin anew. Exceptions
        // get a prefix, so that a test can tell them from plain lines with the same text.
        std::vector<std::string> lines;
        for (const Log::Entry& entry : std::exchange(Logged, {}))
            lines.push_back((entry.Kind == Log::Level::Exception ? "exception: " : "") + entry.Text);
        return lines;
    }

    const std::string Store = Folders::Persistent() + "/store";
    std::unique_ptr<ServerProcess> Server;
    FrameLoop Loop{0.1};

private:
    PackedContent m_Content{{{"resources/ClientConfig.lua", R"(return ClientConfig {FtpName = "ann", FtpPassword = "dew"})"}}};
};

}  // namespace

TEST_F(FtpTool, StoresTextsAndReadsThemBack) {
    Serve();
    Run(R"(FTPTool.UploadStr(site .. 'reports/today.txt', 'Rain 怪物 😀')
           FTPTool.UploadStr(site .. 'empty.txt', '')
           FTPTool.UploadStr(site .. 'a%20b+c%25?.txt', ('dew'):rep(1000000)))");
    Loop.Run(3);
    EXPECT_EQ(Files::ReadBytes(Store + "/reports/today.txt"), "Rain 怪物 😀");
    EXPECT_EQ(Files::ReadBytes(Store + "/empty.txt"), "");
    // Names in an address are decoded: %20 becomes a space and %25 a percent sign, while + and ?
    // stay parts of the name. Three letters a million times are 3,000,000 bytes.
    EXPECT_EQ(Files::Size(Store + "/a b+c%?.txt"), 3'000'000);
    EXPECT_THAT(News(), IsEmpty()) << "it says nothing when all is well";

    Run("FTPTool.Download(site .. 'reports/today.txt')");
    EXPECT_THAT(News(), ElementsAre("Rain 怪物 😀"));
    // The same file through the server's other address, since the server was given the store as
    // its folder of files too.
    Run("FTPTool.Download('" + Server->Address() + "/reports/today.txt')");
    EXPECT_THAT(News(), ElementsAre("Rain 怪物 😀"));
    // Called from C++, Upload has ended when it returns, and it logs the server's last reply.
    // UploadStr says nothing on success.
    FTPTool::Upload("ftp://127.0.0.1:" + std::to_string(Server->FtpPort) + "/plain.txt", std::make_shared<const std::string>("dew"));
    EXPECT_THAT(News(), ElementsAre("226 It is stored"));
    EXPECT_EQ(Files::ReadBytes(Store + "/plain.txt"), "dew");
}

// Runs in real time, with servers that refuse, hang up or fall silent at each step of an upload. Neither the frames nor the end of the
// program wait for them.
TEST_F(FtpTool, HoldsUpNeitherThePictureNorTheEnd) {
    // Keeps the servers alive while the uploads run, because the next Serve would destroy the one
    // before. Twelve steps with three manners make 36 servers.
    std::vector<std::unique_ptr<ServerProcess>> servers;
    std::string script;
    for (const std::string step : {"HELLO", "AUTH", "TLS", "USER", "PASS", "PBSZ", "PROT", "TYPE", "PASV", "STOR", "DATA", "END"})
        for (const char* const manner : {" status=552", " status=0", " mute=0"}) {
            Serve("ftp/" + step + manner);
            // The address is written out, because `site` names only the server that was started
            // last.
            script += "FTPTool.UploadStr('ftp://127.0.0.1:" + std::to_string(Server->FtpPort) + "/today.txt', ('dew'):rep(1000000))\n";
            servers.push_back(std::move(Server));
        }
    const std::string notes = Folders::Persistent() + "/notes";
    // Parent and child process read the same steady clock, so a time noted by one can be
    // subtracted from a time taken by the other.
    const auto now = [] { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); };
    // Runs in the child process of EXPECT_EXIT. It starts all uploads, runs frames for one second
    // and exits while uploads are still open. The parent sees none of the child's variables, so
    // the longest frame and the moment of the exit go through a file.
    const auto play = [&] {
        Clock::SetFixedFrameTime(0);
        Run(script);
        double longest = 0;
        for (const double end = now() + 1; now() < end;) {
            const double before = now();
            Loop.Run();
            longest = std::max(longest, now() - before);
        }
        Files::Write(notes, ToText(longest) + " " + ToText(now()));
        std::exit(0);
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
    // Taken as soon as the child is gone. The difference to the second noted time is how long the
    // exit took.
    const double end = now();
    const std::vector<std::string> times = Split(Files::ReadText(notes), ' ');
    // Usually, the longest frame and the end of the program take 0.02 seconds each; on a busy machine and with sanitizers, much more.
    // Waiting for a silent server would take minutes.
    EXPECT_LT(*ParseNumber(times[0]), 20);
    EXPECT_LT(end - *ParseNumber(times[1]), 20);
}

TEST_F(FtpTool, SaysInTheLogWhyNothingWasStored) {
    const std::string refusal = "exception: 552 So say the rules", end = "exception: The server has hung up",
                      silence = "exception: The server has not answered in time";
    struct Case {
        std::string Rule, Error;
    };
    // TLS and DATA are listed by themselves because they have no case with a refusing status. DATA
    // is cut after 100,000 of the 3,000,000 bytes instead. With the ten steps below, there are 34
    // cases.
    std::vector<Case> cases{{"TLS status=0", end},
                            {"TLS mute=0", silence},
                            {"DATA cut=100000", "exception: 426 The connection is broken"},
                            {"DATA mute=0", silence}};
    for (const std::string step : {"HELLO", "AUTH", "USER", "PASS", "PBSZ", "PROT", "TYPE", "PASV", "STOR", "END"})
        for (const Case& one : {Case{" status=552", refusal}, Case{" status=0", end}, Case{" mute=0", silence}})
            cases.push_back({step + one.Rule, one.Error});
    for (const auto& [rule, error] : cases) {
        Serve("ftp/" + rule);
        Run("FTPTool.UploadStr(site .. 'today.txt', ('dew'):rep(1000000))");
        Loop.Run(2);
        const std::vector<std::string> soon = News();
        // The comparison gives 1 or 0: a refusal or a broken connection is logged soon and once,
        // while a silent server hasn't been given up yet.
        EXPECT_EQ(soon.size(), error != silence) << rule;
        // A silent server needs a long run until the time limit. In the other cases, a line that
        // comes late, in the short run, would spoil the count of the next case.
        Loop.Run(soon.empty() ? 1000 : 10);
        EXPECT_THAT(soon.empty() ? News() : soon, ElementsAre(error)) << rule;
        // At END all bytes have arrived, so the file exists although the upload counts as failed.
        // In the other cases not even a part of it may stay. The END cases have to be the last
        // ones, since nothing here deletes the file between cases.
        EXPECT_EQ(Files::Exists(Store + "/today.txt"), rule.starts_with("END")) << rule;
    }
}

TEST_F(FtpTool, GivesUpAServerThatSaysNothingMore) {
    for (const std::string rule : {"ftp/HELLO mute=0", "ftp/RETR mute=0", "ftp/END mute=0", "/today.txt mute=50"}) {
        Serve(rule);
        // A hundred bytes, so that `mute=50` silences the server in the middle of the file. That
        // rule names a path and is tried with the server's other address; the rules with "ftp/"
        // name a step of the FTP exchange.
        Files::Write(Store + "/today.txt", std::string(100, 'x'));
        Loop.Run();
        Run(rule.starts_with('/') ? "FTPTool.Download('" + Server->Address() + "/today.txt')" : "FTPTool.Download(site .. 'today.txt')");
        EXPECT_THAT(News(), ElementsAre("exception: The server has not answered in time")) << rule;
    }
}

TEST_F(FtpTool, TellsNobodyItsAccountButTheServer) {
    // Holds up the first login while the script changes the account. An upload that looked up the
    // account only when needed would send the new password and fail. With `times=1`, later logins
    // aren't delayed.
    Serve("ftp/USER times=1 delay=0.5\n");
    // The first upload began with the old account, and goes on with it.
    Run(R"(FTPTool.UploadStr(site .. 'a.txt', 'a')
           FTPTool.SetUsrPwd('ann', 'secret')
           FTPTool.UploadStr(site .. 'b.txt', 'b'))");
    Loop.Run(10);
    // The log must not tell the account, so *** stands in the server's reply.
    EXPECT_THAT(News(), ElementsAre("exception: 530 *** may not come in"));
    EXPECT_TRUE(Files::Exists(Store + "/a.txt"));
    EXPECT_FALSE(Files::Exists(Store + "/b.txt"));
    // One script can try both accounts, because each download ends before the next statement. The
    // second one logs "a", which is what the first upload stored.
    Run("FTPTool.Download(site .. 'a.txt') FTPTool.SetUsrPwd('ann', 'dew') FTPTool.Download(site .. 'a.txt')");
    EXPECT_THAT(News(), ElementsAre("exception: 530 *** may not come in", "a"));

    // A server that somebody has put in place of the right one isn't told the account either.
    Trust("");
    Run("FTPTool.UploadStr(site .. 'c.txt', 'c')");
    Loop.Run(2);
    EXPECT_THAT(News(), ElementsAre(R"(exception: The certificate of "127.0.0.1" can't be trusted: self-signed certificate.)"));
}

TEST_F(FtpTool, RefusesWhatItCantDo) {
    Serve();
    const std::string notFtp = R"(Only an address that begins with "ftp://" can be stored to.)",
                      noFile = "This address names no file on an FTP server.";
    // These calls fail at once, so the script gets the error and the log stays empty. Decoded,
    // %0D%0A is a line break, which ends a command in FTP: the rest of the name would reach the
    // server as a command of its own.
    const std::pair<std::string, std::string> cases[] = {
        {"UploadStr('http://127.0.0.1/a.txt', '')", notFtp},
        {"UploadStr('" + Store + "/a.txt', '')", notFtp},
        {"UploadStr(site, '')", noFile},
        {"UploadStr('ftp:///a.txt', '')", noFile},
        {"UploadStr(site .. 'a.txt%0D%0ADELE%20b.txt', '')", "The name of a file on an FTP server can't have control characters."},
        {"Download('file:///etc/passwd')", "Only http, https, ftp and ftps can be asked with an account."},
        {"New(1)", "invalid arguments to ctor method: FTPTool.New"},
        {"UploadStr(site)", "no overload for method takes '1' arguments"},
    };
    for (const auto& [call, error] : cases)
        EXPECT_THAT(Run("FTPTool." + call), HasSubstr(error)) << call;
    // Lua makes a line break of the escape in the name. An account is sent in commands too, so it
    // falls under the same rule as the name of a file. The next script sets the good account again
    // before it does anything else.
    EXPECT_EQ(Run("FTPTool.New() FTPTool.SetUsrPwd('ann\\nDELE b.txt', 'dew') return FTPTool.Download(site .. 'a.txt')"),
              "An account can't have control characters.");
    EXPECT_THAT(News(), IsEmpty());

    Run("FTPTool.SetUsrPwd('ann', 'dew') FTPTool.Download(site .. 'none.txt') FTPTool.Download('ftp://127.0.0.1:1/a.txt') FTPTool.UploadStr(site .. 'none/a.txt', '')");
    Loop.Run(2);
    // The order is certain: both downloads have logged their errors before the upload begins.
    // Nobody listens on port 1, and the pattern accepts both wordings of that error.
    EXPECT_THAT(News(), ElementsAre("exception: 550 There is no such file or folder",
                                    MatchesRegex("exception: Could(n't| not) connect to server"), "exception: 550 There is no such folder"));
}

TEST_F(FtpTool, RequestsComeAndGoAtAnyTime) {
    const std::string rules[] = {
        "", "ftp/* delay=0.1", "ftp/DATA cut=100000", "ftp/END delay=2", "ftp/PASV status=0", "ftp/TLS mute=0", "ftp/PROT status=500"};
    std::vector<std::unique_ptr<ServerProcess>> servers;
    for (const std::string& rule : rules) {
        Serve(rule);
        servers.push_back(std::move(Server));
    }
    // The same seed gives the same choices, so a failure can be repeated with the same seed and
    // number of rounds.
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1));
    const WebLogin ann{"ann", "dew"};
    std::vector<std::shared_ptr<WebRequest>> requests;
    int good = 0, bad = 0;
    // Below zero the count goes on until the last request has ended, so none is left unchecked in
    // the list.
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 2000); round > 0 || !requests.empty(); --round) {
        const std::string address =
            "ftp://localhost:" + std::to_string(servers[random() % servers.size()]->FtpPort) + "/" + ToText(random() % 10);
        // Two bodies in three are shorter than 100 bytes, the others have up to a million, which
        // takes long enough to be interrupted.
        const auto bytes = std::make_shared<const std::string>(random() % 3 ? random() % 100 : random() % 1'000'000, 'x');
        // Only a valid index if there are requests, so the cases that use it check this first.
        const std::size_t any = requests.empty() ? 0 : random() % requests.size();
        // Of ten numbers, three start a request, one aborts, one lets go, one waits, and 6 to 9
        // run a frame loop. After the last round it is always 9, so nothing new begins.
        switch (round > 0 ? random() % 10 : 9) {
        case 0: requests.push_back(WebRequest::Store(address, bytes, ann)); break;
        case 1: requests.push_back(WebRequest::StoreInTheClear(address, bytes, ann)); break;
        case 2: requests.push_back(WebRequest::Get(address, ann)); break;
        case 3:
            if (!requests.empty())
                requests[any]->Abort();
            break;
        case 4:
            if (!requests.empty())
                requests.erase(requests.begin() + any);  // the request goes on without an owner
            break;
        case 5:
            if (!requests.empty())
                requests[any]->Wait(0.3);
            break;
        default: Loop.Run(round > 0 ? 1 : 10); break;
        }
        std::erase_if(requests, [&](const auto& request) {
            if (!request->IsDone())
                return false;
            const bool isGood = request->Error().empty();
            // An error text and a status of success exclude each other: 226 / 100 is 2, but 550 /
            // 100 is 5.
            EXPECT_EQ(isGood, request->Status() / 100 == 2) << request->Error();
            ++(isGood ? good : bad);
            return true;
        });
    }
    // A run in which nearly all requests fail, or nearly all succeed, would prove little.
    EXPECT_GT(good, 10);
    EXPECT_GT(bad, 10);
}
