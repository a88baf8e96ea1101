#pragma once

#include <memory>
#include <vector>

// The game servers that somebody has entered on this device: the login screen has a list of them. Kept in the
// preferences, under "LoginRecord".
class LoginRecord {
public:
    struct Data {
        int zone = 0;  // the server's number
        int level = 0;
    };
    using List = std::shared_ptr<std::vector<Data>>;

    // In the order in which they were first entered. The list is shared: it also gets the records that are added later.
    static List GetAll();
    static const Data* Get(int zone);  // null if there is none; valid until the next Add or Load
    // Adds a record, or updates the level of the one with the same zone.
    static void Add(const Data& record);

    static void Load();  // replaces the list by the stored one
    static void Save();
    static void Show();  // writes all records to the log, for developers

private:
    static Data* Find(int zone);

    static inline List s_Records;  // null before the first use
};
