#pragma once

#include <memory>
#include <vector>

// The game servers that somebody has entered on this device: the login screen lists them first. Kept in the preferences, under
// "LoginRecord".
class LoginRecord {
public:
    struct Data {
        int zone = 0;  // the server's number
        int level = 0;
    };
    using List = std::shared_ptr<std::vector<Data>>;

    // In the order in which they were first entered. Whoever keeps the list sees what is added.
    static List GetAll();
    static const Data* Get(int zone);  // good until the next Add
    // One for each zone: a known one gets the new level.
    static void Add(const Data& record);

    static void Load();  // a new list, as it is stored
    static void Save();
    static void Show();  // all of them to the log, for developers

private:
    static Data* Find(int zone);

    static inline List s_Records;  // none before the first use
};
