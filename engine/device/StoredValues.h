#pragma once

#include "engine/base/Json.h"

#include <functional>
#include <string_view>

// Values by name that outlive a run, in a file that several clients may use at once: a save only changes what was changed
// here, and leaves what others have written meanwhile.
class StoredValues {
public:
    explicit StoredValues(Json values = {}) : m_Values(std::move(values)) {}

    const Json& operator[](std::string_view name) const { return m_Values[name]; }  // null when there is none
    void Set(std::string_view name, const Json& value);                            // null deletes it
    bool HasChanges() const { return m_Changes.Count() > 0; }

    // What a save writes, and then forgets here: usable on another thread.
    struct Changes {
        Json Own;   // all values
        Json Made;  // since the last save

        // On top of what the file has now. When that can't be read, the own values have to do.
        Json AddTo(const std::function<Json()>& readFile) const;
    };
    Changes Take();
    // They could not be saved, and will be once more.
    void PutBack(const Changes& changes);

private:
    Json m_Values, m_Changes;
};
