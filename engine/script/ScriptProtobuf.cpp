/*
 * Translates between Lua tables and protocol-buffer messages whose types become known only at run
 * time. Load builds schemas into the shared Schema, from which Encode and Decode take a type's
 * descriptor and a dynamic message. Writer then fills that message from a table, and Reader builds
 * a table from it, both by walking the descriptor's fields. Clear drops the Schema, and Loaded()
 * makes an empty one when it is next needed. Bad input is reported as a ScriptError, except that
 * Load returns its reason to the script.
 */
#include "engine/script/ScriptProtobuf.h"

#include "engine/codec/MessageCodec.h"
#include "engine/log/ScriptError.h"
#include "engine/script/ReadArgument.h"
#include "engine/script/ScriptCalls.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <lua.hpp>

#include <algorithm>
#include <charconv>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace pb = google::protobuf;

namespace {

using Field = pb::FieldDescriptor;

// All schemas that the current script state has loaded.
struct Schema {
    // Descriptors live in the pool, and the factory's message types refer to them. The pool must
    // therefore be declared before the factory, so that it is destroyed after it.
    pb::DescriptorPool Pool;
    pb::DynamicMessageFactory Factory{&Pool};
    std::vector<std::string> Types;
    // The bytes of the .proto files that Load has counted so far, compared with LargestSchema.
    std::size_t Size = 0;

    // Messages get their types from the loaded schemas, not from classes that are compiled into
    // the program.
    Schema() { Factory.SetDelegateToGeneratedFactory(false); }
};
// Shared, so that an Encode in progress can keep the schemas alive while pb.clear drops this
// pointer.
std::shared_ptr<Schema> s_Schema;

Schema& Loaded() {
    if (!s_Schema)
        s_Schema = std::make_shared<Schema>();
    return *s_Schema;
}

// Asks for the type first, because lua_tolstring would also accept a number and turn it into a
// string on the stack. The view points into Lua's own string: it may contain zero bytes, and holds
// only as long as Lua keeps that string.
std::string_view TextAt(lua_State* state, int index, const char* what) {
    std::size_t length;
    const char* const text = lua_type(state, index) == LUA_TSTRING ? lua_tolstring(state, index, &length) : nullptr;
    if (!text)
        throw ScriptError(std::string(what) + " must be a string, not " + Bind::Received(state, index));
    return {text, length};
}

// A leading dot is how schemas write full names.
std::string TypeNameAt(lua_State* state, int index) {
    std::string_view name = TextAt(state, index, "the message type");
    if (name.starts_with('.'))
        name.remove_prefix(1);
    return std::string(name);
}

// The descriptor belongs to the pool, so the reference ends with the Schema that it came from.
const pb::Descriptor& MessageAt(lua_State* state, int index) {
    const std::string name = TypeNameAt(state, index);
    const pb::Descriptor* const type = Loaded().Pool.FindMessageTypeByName(name);
    if (!type)
        throw ScriptError("no loaded schema has the message type " + name);
    return *type;
}

// --- Tables to messages ---

class Writer {
public:
    Writer(lua_State* state, Schema& schema) : m_State(state), m_Schema(schema) {}

    // Fills the message from the table at this place of the stack.
    void Write(pb::Message& message, int table) {
        // Reserves slots for one level of nesting. Each nested message comes back to Write and
        // reserves its own.
        luaL_checkstack(m_State, 10, "message");
        const pb::Descriptor& type = *message.GetDescriptor();
        // The schema's fields lead, not the table's keys, so keys that the schema doesn't know are
        // ignored. A nil leaves its field unset.
        for (int i = 0; i < type.field_count(); ++i) {
            const Field& field = *type.field(i);
            Bind::PushText(m_State, field.name());
            // Not a raw access: values that a metatable supplies through __index are written, too.
            // This can run script code in the middle of encoding.
            lua_gettable(m_State, table);
            const int value = lua_gettop(m_State);
            if (!lua_isnil(m_State, value)) {
                if (field.is_map())
                    WriteMap(message, field, value);
                else if (field.is_repeated())
                    WriteList(message, field, value);
                else
                    WriteOne(message, field, value);
            }
            lua_settop(m_State, value - 1);
        }
    }

private:
    [[noreturn]] void Fail(const Field& field, const char* expected, int index) const {
        throw ScriptError(field.full_name() + " must be " + expected + ", not " + Bind::Received(m_State, index));
    }

    void WriteList(pb::Message& message, const Field& field, int list) {
        if (!lua_istable(m_State, list))
            Fail(field, "a table", list);
        // The length and the elements are read raw, without metamethods. A nil within the length
        // isn't skipped: it reaches WriteOne, which fails because of its type.
        const int count = static_cast<int>(lua_objlen(m_State, list));
        for (int i = 1; i <= count; ++i) {
            lua_rawgeti(m_State, list, i);
            WriteOne(message, field, lua_gettop(m_State));
            lua_pop(m_State, 1);
        }
    }

    // In protocol buffers, a map is a list of entry messages with a key and a value field, so each
    // pair of the table becomes one added entry.
    void WriteMap(pb::Message& message, const Field& field, int map) {
        if (!lua_istable(m_State, map))
            Fail(field, "a table", map);
        for (lua_pushnil(m_State); lua_next(m_State, map); lua_pop(m_State, 1)) {
            // With the map at index 5, lua_next leaves the key at 6 and the value at 7, and the
            // key's copy goes to 8. Before the next round, the stack must again end with the key,
            // from which lua_next continues.
            const int value = lua_gettop(m_State);
            pb::Message& entry = *message.GetReflection()->AddMessage(&message, &field, &m_Schema.Factory);
            lua_pushvalue(m_State, value - 1);  // a copy: if lua_tostring changed the key itself, lua_next would fail
            WriteOne(entry, *field.message_type()->map_key(), value + 1);
            lua_pop(m_State, 1);
            WriteOne(entry, *field.message_type()->map_value(), value);
        }
    }

    // Takes a number, or text that holds one. The text "9007199254740993" (2^53 + 1) keeps its
    // last digit here, which a double would lose. Text that from_chars can't read completely into
    // T, such as "1e3", goes through Lua's own conversion below and gives 1000.
    template <class T> T Integer(const Field& field, int index) const {
        if (lua_type(m_State, index) == LUA_TSTRING) {
            // Exact, also beyond what a number of the scripts can hold.
            const std::string_view text = TextAt(m_State, index, "");
            T whole;
            if (const auto end = std::from_chars(text.data(), text.data() + text.size(), whole);
                end.ec == std::errc() && end.ptr == text.data() + text.size())
                return whole;
        }
        const double number = lua_tonumber(m_State, index);
        // The comparisons are negated so that NaN, for which each of them is false, fails as well.
        // Four-byte types accept the signed and the unsigned range alike, from -2^31 to just below
        // 2^32, and the cast wraps the rest: 4294967295 in an int32 field becomes -1.
        if (!lua_isnumber(m_State, index) || !(number >= -0x1p63) || !(number < 0x1p64) ||
            (sizeof(T) == 4 && !(number >= -0x1p31 && number < 0x1p32)))
            Fail(field, "a whole number in range", index);
        // Converting a double of 2^63 or more to a signed 64-bit integer is undefined, so such
        // numbers go through the unsigned type first. For a uint64 field, 2^63 arrives as
        // 9223372036854775808, and -1 wraps to 2^64 - 1.
        return static_cast<T>(
            number >= 0x1p63 ? static_cast<std::int64_t>(static_cast<std::uint64_t>(number)) : static_cast<std::int64_t>(number));
    }
    // Text that Lua can read as a number passes, too, such as "1.5".
    double Real(const Field& field, int index) const {
        if (!lua_isnumber(m_State, index))
            Fail(field, "a number", index);
        return lua_tonumber(m_State, index);
    }
    // Strict, unlike Lua's own conditions: 0 or a text is an error here and doesn't count as true.
    bool Truth(const Field& field, int index) const {
        if (!lua_isboolean(m_State, index))
            Fail(field, "a boolean", index);
        return lua_toboolean(m_State, index);
    }
    std::string Text(const Field& field, int index) const {
        if (!lua_isstring(m_State, index))
            Fail(field, "a string", index);
        // lua_tolstring changes a number on the stack into a string. Working on a copy leaves the
        // caller's value as it was. The number 12 gives the text "12".
        lua_pushvalue(m_State, index);
        std::size_t length;
        const char* const text = lua_tolstring(m_State, -1, &length);
        std::string copy(text, length);
        lua_pop(m_State, 1);
        return copy;
    }
    // Text is looked up as a member's name, even if it consists of digits. A number is taken
    // without asking whether the enumeration has a member for it.
    int Enum(const Field& field, int index) const {
        if (lua_type(m_State, index) != LUA_TSTRING)
            return Integer<std::int32_t>(field, index);
        const std::string name(TextAt(m_State, index, ""));
        const pb::EnumValueDescriptor* const value = field.enum_type()->FindValueByName(name);
        if (!value)
            throw ScriptError(field.enum_type()->full_name() + " has no member " + name);
        return value->number();
    }

    // Sets the field to the value at this index; appends the value, if the field is a list.
    void WriteOne(pb::Message& message, const Field& field, int index) {
        const pb::Reflection& access = *message.GetReflection();
        // Chooses between the two methods of Reflection: Add appends to a repeated field, Set
        // replaces a single value. For a list, WriteList comes here once per element.
        const auto put = [&](auto value, auto set, auto add) {
            (access.*(field.is_repeated() ? add : set))(&message, &field, std::move(value));
        };
        using R = pb::Reflection;
        switch (field.cpp_type()) {
        case Field::CPPTYPE_INT32: return put(Integer<std::int32_t>(field, index), &R::SetInt32, &R::AddInt32);
        case Field::CPPTYPE_UINT32: return put(Integer<std::uint32_t>(field, index), &R::SetUInt32, &R::AddUInt32);
        case Field::CPPTYPE_INT64: return put(Integer<std::int64_t>(field, index), &R::SetInt64, &R::AddInt64);
        case Field::CPPTYPE_UINT64: return put(Integer<std::uint64_t>(field, index), &R::SetUInt64, &R::AddUInt64);
        case Field::CPPTYPE_FLOAT: return put(static_cast<float>(Real(field, index)), &R::SetFloat, &R::AddFloat);
        case Field::CPPTYPE_DOUBLE: return put(Real(field, index), &R::SetDouble, &R::AddDouble);
        case Field::CPPTYPE_BOOL: return put(Truth(field, index), &R::SetBool, &R::AddBool);
        case Field::CPPTYPE_ENUM: return put(Enum(field, index), &R::SetEnumValue, &R::AddEnumValue);
        case Field::CPPTYPE_STRING: return put(Text(field, index), &R::SetString, &R::AddString);
        case Field::CPPTYPE_MESSAGE:
            if (!lua_istable(m_State, index))
                Fail(field, "a table", index);
            // A table may contain itself, and the recursion would never end.
            if (++m_Depth > 100)
                throw ScriptError(field.full_name() + " is nested too deeply");
            // The nested message is attached to its parent before it is filled. If filling it
            // throws, the incomplete whole is discarded with the root message, which Encode owns.
            Write(field.is_repeated() ? *access.AddMessage(&message, &field, &m_Schema.Factory)
                                      : *access.MutableMessage(&message, &field, &m_Schema.Factory),
                  index);
            // Not reached after an exception, which is fine because the Writer isn't used again
            // then.
            --m_Depth;
            return;
        }
    }

    lua_State* m_State;
    Schema& m_Schema;
    // How many messages deep Write is below the root. A hundred nested levels pass, and the next
    // one fails. Map entries don't count themselves, but messages that are their values do.
    int m_Depth = 0;
};

int Encode(lua_State* state) {
    // Must come before the copy of s_Schema below: looking up the type creates the Schema if there
    // is none yet.
    const pb::Descriptor& type = MessageAt(state, 1);
    const std::shared_ptr<Schema> schema = s_Schema;  // the table's metamethods may call pb.clear
    if (!lua_istable(state, 2))
        throw ScriptError("a message must be a table, not " + Bind::Received(state, 2));
    // Declared after the copied pointer and so destroyed before it, while the factory and the
    // descriptors of this message still exist.
    const std::unique_ptr<pb::Message> message(schema->Factory.GetPrototype(&type)->New());
    Writer(state, *schema).Write(*message, 2);
    MessageCodec::LeaveOutDefaults(*message);
    // Required fields are checked at every depth. Without this check, the script would get bytes
    // that Decode refuses.
    if (!message->IsInitialized())
        throw ScriptError(type.full_name() + " lacks required fields: " + message->InitializationErrorString());
    Bind::PushText(state, message->SerializeAsString());
    return 1;
}

// --- Messages to tables ---

class Reader {
public:
    explicit Reader(lua_State* state) : m_State(state) {}

    // Leaves one new table on the stack, which the caller stores or returns.
    void Read(const pb::Message& message) {
        luaL_checkstack(m_State, 10, "message");
        const pb::Descriptor& type = *message.GetDescriptor();
        lua_createtable(m_State, 0, type.field_count());
        for (int i = 0; i < type.field_count(); ++i) {
            const Field& field = *type.field(i);
            const pb::Reflection& access = *message.GetReflection();
            // Skipping unset messages also ends the recursion: a type that has a field of its own
            // type would otherwise unfold its defaults forever. An optional proto3 field sits in a
            // oneof that the protobuf compiler makes up. real_containing_oneof() leaves that one
            // out, so an unset optional int32 still arrives as 0.
            if (!field.is_repeated() && field.has_presence() && !access.HasField(message, &field) &&
                (field.cpp_type() == Field::CPPTYPE_MESSAGE || field.real_containing_oneof()))
                continue;
            Bind::PushText(m_State, field.name());
            if (field.is_map())
                PushMap(message, field);
            else if (field.is_repeated())
                PushList(message, field);
            else
                PushOne(message, field, -1);
            lua_rawset(m_State, -3);
        }
    }

private:
    void PushList(const pb::Message& message, const Field& field) {
        const int count = message.GetReflection()->FieldSize(message, &field);
        lua_createtable(m_State, count, 0);
        for (int i = 0; i < count; ++i) {
            PushOne(message, field, i);
            // Lists count from 0 in protobuf and from 1 in Lua.
            lua_rawseti(m_State, -2, i + 1);
        }
    }

    void PushMap(const pb::Message& message, const Field& field) {
        const pb::Reflection& access = *message.GetReflection();
        lua_newtable(m_State);
        for (int i = 0; i < access.FieldSize(message, &field); ++i) {
            const pb::Message& entry = access.GetRepeatedMessage(message, &field, i);
            // The key and the value are ordinary single fields of the entry message, hence the -1.
            PushOne(entry, *field.message_type()->map_key(), -1);
            PushOne(entry, *field.message_type()->map_value(), -1);
            lua_rawset(m_State, -3);
        }
    }

    // Pushes the field's value or, if `number` isn't negative, the element with this number of a list.
    void PushOne(const pb::Message& message, const Field& field, int number) {
        const pb::Reflection& access = *message.GetReflection();
        const auto get = [&](auto one, auto ofList) {
            return number < 0 ? (access.*one)(message, &field) : (access.*ofList)(message, &field, number);
        };
        // Scripts get integers as doubles. A 64-bit 9007199254740993 (2^53 + 1) arrives as
        // 9007199254740992.
        const auto push = [&](auto value) { lua_pushnumber(m_State, static_cast<double>(value)); };
        using R = pb::Reflection;
        switch (field.cpp_type()) {
        case Field::CPPTYPE_INT32: return push(get(&R::GetInt32, &R::GetRepeatedInt32));
        case Field::CPPTYPE_UINT32: return push(get(&R::GetUInt32, &R::GetRepeatedUInt32));
        case Field::CPPTYPE_INT64: return push(get(&R::GetInt64, &R::GetRepeatedInt64));
        case Field::CPPTYPE_UINT64: return push(get(&R::GetUInt64, &R::GetRepeatedUInt64));
        case Field::CPPTYPE_FLOAT: return push(get(&R::GetFloat, &R::GetRepeatedFloat));
        case Field::CPPTYPE_DOUBLE: return push(get(&R::GetDouble, &R::GetRepeatedDouble));
        // Enumerations arrive as numbers, including ones that the schema has no member for.
        // pb.enum turns them into names.
        case Field::CPPTYPE_ENUM: return push(get(&R::GetEnumValue, &R::GetRepeatedEnumValue));
        case Field::CPPTYPE_BOOL: return lua_pushboolean(m_State, get(&R::GetBool, &R::GetRepeatedBool));
        case Field::CPPTYPE_STRING: return Bind::PushText(m_State, get(&R::GetString, &R::GetRepeatedString));
        case Field::CPPTYPE_MESSAGE:
            // Read pushes the nested table, so that this case leaves exactly one value on the
            // stack like the others.
            return Read(
                number < 0 ? access.GetMessage(message, &field, &Loaded().Factory) : access.GetRepeatedMessage(message, &field, number));
        }
    }

    lua_State* m_State;
};

int Decode(lua_State* state) {
    const pb::Descriptor& type = MessageAt(state, 1);
    const std::string_view bytes = TextAt(state, 2, "a message's bytes");
    const std::unique_ptr<pb::Message> message(Loaded().Factory.GetPrototype(&type)->New());
    // Parsing partially accepts bytes without required fields, so IsInitialized has to ask for
    // them. Both failures give the script the same error.
    if (!message->ParsePartialFromArray(bytes.data(), static_cast<int>(bytes.size())) || !message->IsInitialized())
        throw ScriptError("these bytes are no " + type.full_name());
    Reader(state).Read(*message);
    return 1;
}

// --- Schemas ---

class SchemaErrors : public pb::DescriptorPool::ErrorCollector {
public:
    // May be called several times for one file. The messages are strung together with "; ", and
    // Load takes an empty Text to mean success.
    void AddError(const std::string& file, const std::string& element, const pb::Message*, ErrorLocation,
                  const std::string& message) override {
        Text += (Text.empty() ? "" : "; ") + file + ": " + element + ": " + message;
    }
    std::string Text;
};

// Lists the outer type before those nested in it: "Game.Hero", then "Game.Hero.Item". The entry
// types that the protobuf compiler makes for map fields are nested types and appear as well.
void AddTypes(const pb::Descriptor& type, std::vector<std::string>& types) {
    types.push_back(type.full_name());
    for (int i = 0; i < type.nested_type_count(); ++i)
        AddTypes(*type.nested_type(i), types);
}

// Whether there are options that are still text. The protobuf compiler leaves none, so only a hostile schema has them:
// the library would parse them recursively, and overflow the stack if they are deeply nested.
bool HasOptionsAsText(const pb::Message& part) {
    const pb::Reflection& access = *part.GetReflection();
    std::vector<const Field*> fields;
    // Lists only fields that are set and lists that aren't empty.
    access.ListFields(part, &fields);
    return std::ranges::any_of(fields, [&](const Field* field) {
        if (field->cpp_type() != Field::CPPTYPE_MESSAGE)
            return false;
        if (!field->is_repeated())
            return HasOptionsAsText(access.GetMessage(part, field));
        const auto parts = access.GetRepeatedFieldRef<pb::Message>(part, field);
        // A list of UninterpretedOption that gets here has at least one element, so its type alone
        // answers the question. Other lists are searched element by element.
        return field->message_type() == pb::UninterpretedOption::descriptor() || std::any_of(parts.begin(), parts.end(), HasOptionsAsText);
    });
}

// In bytes, of all schemas together. The library handles nested types recursively: a large hostile schema could
// overflow the stack.
constexpr std::size_t LargestSchema = 2 << 20;

// Returns true to the script, or false and what is wrong. Skips .proto files whose names are already loaded.
int Load(lua_State* state) {
    const std::string_view bytes = TextAt(state, 1, "a schema");
    pb::FileDescriptorSet files;
    SchemaErrors errors;
    if (!files.ParseFromArray(bytes.data(), static_cast<int>(bytes.size())))
        errors.Text = "these bytes are no schema";
    // The order of the files matters: the pool can only build a file when those that it imports
    // are in it already. Files that were built before a failure stay loaded.
    for (const pb::FileDescriptorProto& file : files.file()) {
        if (Loaded().Pool.FindFileByName(file.name()))
            continue;
        // The sizes add up over calls until pb.clear. With 1.5 MiB counted, a file of 1 MiB
        // exceeds the limit of 2 MiB. This check and the next one must precede the build, since it
        // is the build that they protect from deep recursion.
        if ((Loaded().Size += file.ByteSizeLong()) > LargestSchema) {
            errors.Text = "the schemas are too large";
            break;
        }
        if (HasOptionsAsText(file)) {
            errors.Text = file.name() + " has options that are not compiled";
            break;
        }
        // Returns null when the file has errors, which the collector has then noted. The loop goes
        // on with the next file, so that one call can report the errors of several.
        const pb::FileDescriptor* const built = Loaded().Pool.BuildFileCollectingErrors(file, &errors);
        for (int i = 0; built && i < built->message_type_count(); ++i)
            AddTypes(*built->message_type(i), Loaded().Types);
    }
    lua_pushboolean(state, errors.Text.empty());
    if (errors.Text.empty())
        return 1;
    Bind::PushText(state, errors.Text);
    return 2;
}

// Gives up only the module's own share of the Schema. An Encode that is still running holds
// another.
int Clear(lua_State*) {
    s_Schema = nullptr;
    return 0;
}

int Types(lua_State* state) {
    lua_newtable(state);
    int number = 0;
    for (const std::string& type : Loaded().Types) {
        Bind::PushText(state, type);
        lua_rawseti(state, -2, ++number);
    }
    return 1;
}

int Enum(lua_State* state) {
    const std::string name = TypeNameAt(state, 1);
    const pb::EnumDescriptor* const type = Loaded().Pool.FindEnumTypeByName(name);
    if (!type)
        throw ScriptError("no loaded schema has the enumeration " + name);
    // Goes by the actual type, because lua_isnumber would also accept the text "2", which is meant
    // as a name here.
    const bool byNumber = lua_type(state, 2) == LUA_TNUMBER;
    const pb::EnumValueDescriptor* const value = byNumber ? type->FindValueByNumber(static_cast<int>(lua_tonumber(state, 2)))
                                                          : type->FindValueByName(std::string(TextAt(state, 2, "an enumeration's member")));
    // An unknown member gives nil, while an unknown enumeration is an error.
    if (!value)
        lua_pushnil(state);
    else if (byNumber)
        Bind::PushText(state, value->name());
    else
        lua_pushnumber(state, value->number());
    return 1;
}

// Lua's function pointers carry no extra data, so the function to guard is a template argument,
// and each one gets a wrapper of its own.
template <int (*Function)(lua_State*)> int Checked(lua_State* state) { return Bind::Guarded(state, Function); }

}  // namespace

int OpenProtobuf(lua_State* state) {
    Clear(state);  // an update may have changed the schemas since the last script state loaded them
    static const luaL_Reg functions[] = {
        {"load", Checked<Load>},   {"encode", Checked<Encode>}, {"decode", Checked<Decode>}, {"enum", Checked<Enum>},
        {"types", Checked<Types>}, {"clear", Checked<Clear>},   {nullptr, nullptr}};
    lua_newtable(state);
    // Without a name, luaL_register fills the table on top of the stack. It stops at the pair of
    // null pointers.
    luaL_register(state, nullptr, functions);
    return 1;
}
