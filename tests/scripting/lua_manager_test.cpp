#include "scripting/lua_manager.h"

#include <chrono>

#include "platform/math/vector.h"
#include "scripting/host_type.h"

namespace Brannick::Scripting {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

enum class Colour { Red = 3, Blue = 7 };
constexpr auto EnumNames(Colour) {
  return std::to_array<Base::EnumEntry>({{Colour::Red, "Red"}, {Colour::Blue, "Blue"}});
}

struct Lamp : Base::Living {
  virtual ~Lamp() = default;
  void Light(Colour colour, int32_t times) { Shown += std::string(times, "?RB"[int(colour) / 3]); }
  std::string Shown;
};
struct StreetLamp : Lamp {
  double Height = 2.5;
};
struct Tower : Base::Living {};
struct Letter {
  std::string Text;
  bool IsRead = false;
  Platform::Vector2 Stamp;
};

// The functions that the scripts of these tests can call.
struct Town {
  static inline StreetLamp* Lamp = nullptr;
  static inline std::vector<std::string> Sent;
  static inline Base::Callback<void()> Later;
  static inline Base::Callback<bool()> Asked;

  static Scripting::Lamp* FindLamp() { return Lamp; }
  static std::shared_ptr<Tower> FindTower() { return std::make_shared<Tower>(); }
  static void Send(std::shared_ptr<Letter> letter) { Sent.push_back(letter->Text); }
  static void Refuse() { throw std::runtime_error("the town refuses"); }
  static void SetLater(Base::Callback<void()> later) { Later = std::move(later); }
  static void SetAsked(Base::Callback<bool()> asked) { Asked = std::move(asked); }
};

const HostType<Lamp> lamp = HostType<Lamp>("Town", "Town.Lamp")
                                .Method("Light", &Lamp::Light)
                                .Property("Shown", &Lamp::Shown);
const HostType<StreetLamp> streetLamp = HostType<StreetLamp>("Town", "Town.StreetLamp")
                                            .Extends<Lamp>()
                                            .Property("Height", &StreetLamp::Height);
const HostType<Tower> tower("Town", "Town.Tower");
const HostType<Letter> letter = HostType<Letter>("Town", "Town.Letter")
                                    .Makes()
                                    .Property("Text", &Letter::Text)
                                    .Property("IsRead", &Letter::IsRead)
                                    .Property("Stamp", &Letter::Stamp);
const HostType<Town> town = HostType<Town>("Town", "Town.Town")
                                .Static("FindLamp", &Town::FindLamp)
                                .Static("FindTower", &Town::FindTower)
                                .Static("Send", &Town::Send)
                                .Static("Refuse", &Town::Refuse)
                                .Static("SetLater", &Town::SetLater)
                                .Static("SetAsked", &Town::SetAsked);
const HostEnum<Colour> colour("Town", "Town.Colour");

struct Lines : Ostrel::Core::IOstrelLogger {
  using IOstrelLogger::Error;
  using IOstrelLogger::Warning;
  void Info(std::string_view text, Context) override { Add("info", text); }
  void Warning(std::string_view text, Context, const IOstrelLogger::Lines&) override {
    Add("warning", text);
  }
  void Error(std::string_view text, Context, const IOstrelLogger::Lines&) override {
    Add("error", text);
  }
  void Exception(const std::exception_ptr&, Context, const IOstrelLogger::Lines&) override {
    Add("exception", "");
  }
  void Add(std::string_view kind, std::string_view text) {
    All.push_back(std::string(kind) + " " + std::string(text));
  }
  std::vector<std::string> All;
};

class LuaManagerTest : public testing::Test {
 protected:
  LuaManagerTest() {
    Town::Lamp = &Lamp.emplace();
    Town::Sent.clear();
    Scripts.emplace(Log);
    Scripts->Initialize(
        R"({"Types": {"Town": ["Town.Town", "Town.Letter", "Town.Colour:Paint"]}})");
    Log->All.clear();
  }
  ~LuaManagerTest() override {
    Town::Later = {};
    Town::Asked = {};
  }
  bool Run(const std::string& code) {
    return Scripts->ExecuteScript(code, {}, {}, [this] { ++CallbackErrors; });
  }

  std::shared_ptr<Lines> Log = std::make_shared<Lines>();
  std::optional<StreetLamp> Lamp;
  std::optional<LuaManager> Scripts;
  int CallbackErrors = 0;
};

TEST_F(LuaManagerTest, ScriptsUseTheListedClasses) {
  EXPECT_TRUE(Run(R"(
    local lamp = Town.FindLamp()
    lamp:Light(Paint.Red, 2)
    lamp.Light(Paint.Blue, 1)
    lamp.Height = lamp.Height * 2
    local letter = Letter()
    letter.Text = lamp.Shown .. #lamp.Shown
    letter.Stamp = {X = 3, Y = 0.5}
    assert(letter.Stamp.X + letter.Stamp.Y == 3.5)
    Town.Send(letter)
    assert(lamp == Town.FindLamp())
    assert(Town.FindTower())
    print("lit", lamp.Height)
  )"));
  EXPECT_EQ(Lamp->Shown, "RRB");
  EXPECT_EQ(Lamp->Height, 5);
  EXPECT_THAT(Town::Sent, ElementsAre("RRB3"));
  EXPECT_THAT(Log->All, ElementsAre("info [LUA] lit\t5.0"));
}

TEST_F(LuaManagerTest, CallsAFunctionWithArgumentsIfThereIsOne) {
  const std::string code = "function OnStart(config) print(config.Text) end";
  const Base::OrderedMap<std::string, std::string> config = {{"Text", "Hello"}};
  const auto push = [&](lua_State* lua) { PassedAs<decltype(config)>::Push(lua, config); };
  EXPECT_TRUE(Scripts->ExecuteScript(code, "OnStart", {push}));
  EXPECT_TRUE(Scripts->ExecuteScript(code, "OnSkip"));
  EXPECT_THAT(Log->All, ElementsAre("info [LUA] Hello"));
}

TEST_F(LuaManagerTest, ErrorsEndOnlyTheScript) {
  const std::pair<const char*, const char*> cases[] = {
      {"this is no script", "syntax error"},
      {"error('broken')", "broken"},
      {"Town.Refuse()", "the town refuses"},
      {"Town.FindLamp():Explode()", "StreetLamp has no 'Explode'"},
      {"Town.FindLamp():Light('red', 1)", "number expected"},
      {"Town.Send(Town.FindLamp())", "not a StreetLamp"},
      {"Colour.Red = 1", "Colour"},
      {"Paint.Red = 1", "can only be read"},
      {"Lamp()", "Lamp"},
      {"os.exit()", "os"},
      {"io.open('x')", "io"},
      {"load('x')()", "load"},
      {"require('os')", "require"},
      {"setmetatable({}, {__gc = print})", "__gc"},
      {"getmetatable(Town.FindLamp()).__gc()", "index"},
  };
  for (const auto& [code, error] : cases) {
    Log->All.clear();
    EXPECT_FALSE(Run(code)) << code;
    EXPECT_THAT(Log->All, ElementsAre(HasSubstr(error))) << code;
  }
  EXPECT_FALSE(Run(""));
  EXPECT_FALSE(Run("\x1bLua"));  // compiled chunks aren't checked, so they could do anything
}

TEST_F(LuaManagerTest, NothingRunsForever) {
  const char* const cases[] = {
      "while true do end",
      "while true do pcall(function() while true do end end) end",
      "xpcall(function() while true do end end, function() while true do end end)",
      "local t = {} while true do t[#t + 1] = ('x'):rep(1000) end",
      "while true do pcall(string.rep, 'x', 1 << 22) end",
      "(''):rep(1 << 40)",
      "while true do collectgarbage() end",
      "('a'):rep(40):find(('a?'):rep(40) .. ('a'):rep(40))",
      "('a'):rep(30000):find('.-.-.-.-b')",
      "('('):rep(2000000):find('%b()')",
      "('a'):rep(3000000):find(('a'):rep(1500000) .. 'b', 1, true)",
      "('a'):rep(1000000):gsub('', ('%1'):rep(1000000))",
      "table.move({}, 1, 1 << 40, 2)",
      "table.insert(setmetatable({}, {__len = function() return 1 << 40 end}), 1, 1)",
      "local t, s = {}, ('x'):rep(1000000) for i = 1, 100000 do t[i] = s end table.sort(t)",
      "local t, s = {}, ('x'):rep(1000000) for i = 1, 20000 do t[i] = s end print(table.unpack(t))",
      "while true do print('x') end",
      "local function f() return f() + 1 end f()",
  };
  for (const char* const code : cases) {
    const auto start = std::chrono::steady_clock::now();
    EXPECT_FALSE(Run(code)) << code;
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10)) << code;
  }
  EXPECT_TRUE(Run("assert(('12-34-1234567890123'):match('^(%d+)%-(%d+)%-(%d+)$') == '12')"));
}

TEST_F(LuaManagerTest, FunctionsOfScriptsOutliveTheirCall) {
  ASSERT_TRUE(Run(R"(
    local count = 0
    local lamp = Town.FindLamp()
    Town.SetLater(function() count = count + 1 lamp:Light(Paint.Red, count) end)
    Town.SetAsked(function() return count == 2 end)
  )"));
  EXPECT_FALSE(Town::Asked());
  Town::Later();
  Town::Later();
  EXPECT_EQ(Lamp->Shown, "RRR");
  EXPECT_TRUE(Town::Asked());

  // If a script uses an object that is gone, that is an error, which the callback reports.
  Lamp.reset();
  Town::Later();
  EXPECT_EQ(CallbackErrors, 1);
  EXPECT_THAT(Log->All, Contains(HasSubstr("no longer exists")));

  // Functions of scripts do nothing once the run of the game has ended.
  Scripts.reset();
  EXPECT_FALSE(Town::Asked());
}

TEST_F(LuaManagerTest, ReadsTheConfiguration) {
  EXPECT_FALSE(Scripts->Initialize(""));
  EXPECT_FALSE(Scripts->Initialize("{"));
  EXPECT_FALSE(Scripts->Initialize("null"));
  EXPECT_THAT(Log->All, testing::Each(testing::StartsWith("error")));
  Log->All.clear();
  const size_t before = Scripts->InitializedTypes().size();
  EXPECT_TRUE(Scripts->Initialize(R"({"Types": {
      "": ["Town.Town"], "Empty": null,
      "Town": ["Town.Letter:a:b", "Town.Town", "Town.Town", "Town.Secret"]}})"));
  EXPECT_THAT(Log->All,
              ElementsAre("error [LUA] empty assembly name", "warning [LUA] empty types in Empty",
                          "warning [LUA] wrong name definition: Town.Letter:a:b",
                          "warning [LUA] cannot add type, same already added: Town.Town "
                          "assembly:Town"));
  EXPECT_EQ(Scripts->InitializedTypes().size(), before);
  EXPECT_FALSE(Run("print(Secret.Value)"));
}

}  // namespace
}  // namespace Brannick::Scripting
