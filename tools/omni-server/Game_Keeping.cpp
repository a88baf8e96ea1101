/*
 * Keeps the accounts, their roles and the latest Id in a JSON file. Change locks the file's
 * folder, reads what is there, makes the change and writes the outcome, in this order, so that
 * servers don't overwrite each other's work. m_Kept is the text last read or written, and a
 * comparison with it spares needless parsing and writing. Sessions aren't in the file and stay in
 * memory.
 */
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/codec/Hex.h"
#include "tools/omni-server/Game.h"

#include <algorithm>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <random>
#include <utility>

namespace {

Json RolesOf(const World::Account& account) {
    Json roles = Json::Array();
    for (const World::Role& role : account.Roles) {
        Json entry;
        entry.Set("id", role.Id).Set("name", role.Name).Set("class", role.Class).Set("created", role.Created);
        roles.Add(std::move(entry));
    }
    return roles;
}

// The map is sorted by name, so equal states give equal texts, as the comparisons with m_Kept
// need.
std::string Describe(const World& world) {
    Json accounts = Json::Object();
    for (const auto& [name, account] : world.Accounts) {
        Json entry;
        entry.Set("id", account.Id).Set("password", account.Password).Set("roles", RolesOf(account));
        accounts.Set(name, std::move(entry));
    }
    Json kept;
    return kept.Set("last_id", world.LastId).Set("accounts", std::move(accounts)).WriteIndented();
}

World::Account ReadAccount(const Json& entry) {
    World::Account account{.Id = uint64_t(entry["id"].Integer()), .Password = std::string(entry["password"].Text())};
    Hex::Decode(account.Password);
    for (const Json& role : entry["roles"].Elements())
        account.Roles.push_back({uint64_t(role["id"].Integer()), std::string(role["name"].Text()), int32_t(role["class"].Integer()),
                                 uint64_t(role["created"].Integer())});
    return account;
}

// Reports a failure and returns, so the steps after it still run.
template <class Step> void Attempt(const Step& step) try { step(); } catch (const std::exception& error) {
    std::fprintf(stderr, "the accounts can't be kept: %s\n", error.what());
}

}  // namespace

void World::KeepIn(const std::string& file) {
    // An absolute path still holds when the working directory changes.
    m_File = std::filesystem::absolute(file);
    m_Kept = Describe(*this);
}

// When the disk is full, players can log in all the same: a change that can't be written now is written together with a later one.
void World::Change(const std::function<void()>& change) {
    if (m_File.empty())
        return change();
    Attempt([&] { Files::MakePlace(m_File); });
    // Held until the change is written. Otherwise two servers could give out the same Id.
    const Files::FolderLock lock(Files::FolderOf(m_File));
    Attempt([&] { ReadKept(); });
    change();
    Attempt([&] { WriteKept(); });
}

void World::ReadKept() {
    if (!Files::Exists(m_File))
        return;
    try {
        std::string text = Files::ReadBytes(m_File);
        if (text == m_Kept)
            return;
        const Json kept = Json::Parse(text);
        const auto lastId = uint64_t(kept["last_id"].Integer());
        // Filled completely before Accounts is touched, so an entry that throws leaves no
        // half-read state.
        std::map<std::string, Account> accounts;
        for (const auto& [name, entry] : kept["accounts"].Members())
            accounts.emplace(name, ReadAccount(entry));

        // Players who are in the game stay in it.
        for (auto& [name, account] : accounts) {
            // The file knows no sessions, so the present one moves over before the account is
            // replaced. For a name that is new here, operator[] supplies an account without one.
            account.Playing = std::move(Accounts[name].Playing);
            Accounts[name] = std::move(account);
        }
        // Never goes back, even when the file has a lower Id.
        LastId = std::max(LastId, lastId);
        m_Kept = std::move(text);
    } catch (const std::exception& error) {
        const std::string aside = m_File + ".damaged";
        std::fprintf(stderr, "the accounts begin anew, and their damaged file is now %s: %s\n", aside.c_str(), error.what());
        // Phones store data by the Ids that were in the damaged file, so new Ids begin far away from all of them.
        LastId = uint64_t(std::random_device()()) << 14;
        Files::Move(m_File, aside);
    }
}

void World::WriteKept() {
    std::string text = Describe(*this);
    if (text == m_Kept)
        return;
    Files::WritePrivate(m_File, text);
    // Not reached when the writing throws, so the next change finds a difference and tries again.
    m_Kept = std::move(text);
}
