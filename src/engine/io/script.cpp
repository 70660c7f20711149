#include "engine/io/script.hpp"

#include <chrono>
#include <cstdlib>
#include <lua.hpp>
#include <memory>
#include <span>

namespace {

using SteadyClock = std::chrono::steady_clock;

constexpr std::size_t MEMORY = 4 << 20;
constexpr std::chrono::milliseconds TIME{500};
constexpr int STEPS = 1000; // between looks at the clock

// None of these can be kept busy for long, or catch the error that ends a script.
constexpr const char* BASE[] = {"error", "ipairs", "next", "pairs", "tonumber", "tostring", "type"};
constexpr const char* STRING[] = {"format", "len", "lower", "sub", "upper"};
constexpr const char* MATH[] = {"abs", "ceil", "floor", "max", "min", "tointeger"};

// Lua leaves a failing function without ending what lives in it. So whatever needs to be ended lives in here.
struct Run
{
    const std::string& script;
    const std::vector<ScriptFunction>& functions;
    SteadyClock::time_point end = SteadyClock::now() + TIME;
    std::size_t used = 0;
    std::string result{};
};

void* allocate(void* owner, void* block, std::size_t before, std::size_t size)
{
    Run& run = *static_cast<Run*>(owner);
    if (!block)
        before = 0; // it says what is wanted, not how much there was
    if (size > before && run.used + size - before > MEMORY)
        return nullptr;
    run.used += size - before;
    if (size > 0)
        return std::realloc(block, size);
    std::free(block);
    return nullptr;
}

Run& runOf(lua_State* lua)
{
    void* run = nullptr;
    lua_getallocf(lua, &run);
    return *static_cast<Run*>(run);
}

void watchTime(lua_State* lua, lua_Debug*)
{
    if (SteadyClock::now() > runOf(lua).end)
        luaL_error(lua, "takes too long");
}

enum class Called
{
    Nothing,
    Result,
    Failed
};

// The arguments are texts already, so nothing of Lua fails in here.
Called callFunction(lua_State* lua, Run& run, const ScriptFunction& function)
{
    try {
        std::vector<std::string_view> arguments;
        for (int i = 1; i <= lua_gettop(lua); ++i) {
            std::size_t length = 0;
            const char* const text = lua_tolstring(lua, i, &length);
            arguments.emplace_back(text, length);
        }
        const auto result = function.call(arguments);
        run.result = result.value_or("");
        return result ? Called::Result : Called::Nothing;
    } catch (const std::exception& error) {
        run.result = error.what();
        return Called::Failed;
    }
}

int callGiven(lua_State* lua)
{
    for (int i = 1; i <= lua_gettop(lua); ++i)
        luaL_checkstring(lua, i); // makes a text of a number
    Run& run = runOf(lua);
    const Called called =
        callFunction(lua, run, run.functions[std::size_t(lua_tointeger(lua, lua_upvalueindex(1)))]);
    if (called == Called::Failed)
        return luaL_error(lua, "%s", run.result.c_str());
    if (called == Called::Nothing)
        return 0;
    if (lua_stringtonumber(lua, run.result.c_str()) == 0)
        lua_pushlstring(lua, run.result.data(), run.result.size());
    return 1;
}

// Moves some functions of the library on top of the stack into the table below it.
void take(lua_State* lua, std::span<const char* const> names)
{
    for (const char* const name : names) {
        lua_getfield(lua, -1, name);
        lua_setfield(lua, -3, name);
    }
    lua_pop(lua, 1);
}

void addLibrary(lua_State* lua, const char* name, lua_CFunction open, std::span<const char* const> functions)
{
    lua_newtable(lua);
    lua_pushcfunction(lua, open);
    lua_call(lua, 0, 1);
    take(lua, functions);
    lua_setfield(lua, -2, name);
}

// The only thing that a script can name: its environment.
void makeEnvironment(lua_State* lua, const Run& run)
{
    lua_newtable(lua);
    lua_pushcfunction(lua, luaopen_base);
    lua_call(lua, 0, 1);
    take(lua, BASE);
    addLibrary(lua, "string", luaopen_string, STRING);
    addLibrary(lua, "math", luaopen_math, MATH);
    for (std::size_t i = 0; i < run.functions.size(); ++i) {
        lua_pushinteger(lua, lua_Integer(i));
        lua_pushcclosure(lua, callGiven, 1);
        lua_setfield(lua, -2, run.functions[i].name);
    }
    lua_pushliteral(lua, "");
    lua_pushnil(lua);
    lua_setmetatable(lua, -2); // which would lead from any text to the whole library
    lua_pop(lua, 1);
}

int runAll(lua_State* lua)
{
    const Run& run = runOf(lua);
    if (luaL_loadbufferx(lua, run.script.data(), run.script.size(), "=script", "t") != LUA_OK)
        return lua_error(lua);
    makeEnvironment(lua, run);
    lua_setupvalue(lua, -2, 1);
    lua_sethook(lua, watchTime, LUA_MASKCOUNT, STEPS);
    lua_call(lua, 0, 0);
    return 0;
}

} // namespace

bool runScript(const std::string& script, const std::vector<ScriptFunction>& functions, std::string* problem)
{
    Run run{.script = script, .functions = functions};
    const std::unique_ptr<lua_State, decltype(&lua_close)> lua(lua_newstate(allocate, &run), lua_close);
    if (!lua)
        return false;
    lua_pushcfunction(lua.get(), runAll);
    if (lua_pcall(lua.get(), 0, 0, 0) == LUA_OK)
        return true;
    const char* const reason = lua_tostring(lua.get(), -1);
    if (problem)
        *problem = reason ? reason : "fails";
    return false;
}
