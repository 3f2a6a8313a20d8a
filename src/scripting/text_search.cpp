/*
 * Implements Lua's `find`, `match`, `gmatch` and `gsub` with its own pattern reader and
 * backtracking matcher. `Pattern` turns the pattern into a list of `Item`s, `Matcher` tries that
 * list at one place of the text and keeps the captures, and `Found` puts the match on the Lua
 * stack. `Found` refers to the matcher's captures, so it must be used before the next `Match`.
 * `Pattern` and `Matcher` share one `Steps`, which charges their work to the interpreter. Mistakes
 * are thrown as `ScriptError`, which `Guard` turns into Lua errors.
 */
#include "scripting/text_search.h"

#include <algorithm>
#include <bitset>
#include <cctype>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "scripting/interpreter.h"

namespace Brannick::Scripting {

namespace {

// `Find` treats a pattern without these as plain text. So it looks for a lone ")" as a letter,
// while `Match` reports a mistake.
constexpr std::string_view kMagic = "^$*+?.([%-";
// Each item has 256 bits for its letters, in memory that Lua doesn't allocate. 10,000 of them take
// at least 320,000 bytes.
constexpr size_t kMostItems = 10'000;
constexpr size_t kMostCaptures = 32;
// Limits how deep `Matcher::Rest` can nest, and so the use of the C++ stack.
constexpr int kMostDepth = 200;

// Work that the interpreter doesn't see.
class Steps {
 public:
  explicit Steps(lua_State* lua) : _lua(lua) {}
  void Add(size_t count) {
    _count += count;
    if (_count < kEach) return;
    Interpreter::Of(_lua).Charge(_lua, static_cast<double>(std::exchange(_count, 0)));
  }

 private:
  static constexpr size_t kEach = 1000;

  lua_State* const _lua;
  size_t _count = 0;
};

using Letters = std::bitset<256>;

bool IsDigit(char sign) {
  return sign >= '0' && sign <= '9';
}

// One unit of a pattern. "(%a+)" gives an `Open`, a `Letter` with '+' as its `Repeat`, and a
// `Close`.
struct Item {
  enum class Kind : uint8_t { Letter, Open, Place, Close, Again, Balance, Frontier, End, Mistake };
  Kind Is = Kind::Letter;
  char Repeat = 0;    // of a letter: "*+-?", or none
  uint8_t First = 0;  // what begins a balanced text, or the number of a capture
  uint8_t Last = 0;   // what ends a balanced text
  Letters Allowed = {};
};

class Pattern {
 public:
  // A mistake is one only for a match that comes so far.
  Pattern(std::string_view text, Steps& steps) : _text(text), _steps(steps) {
    try {
      while (_at < _text.size()) {
        if (_items.size() == kMostItems) throw ScriptError("pattern too complex");
        _items.push_back(ReadItem());
      }
    } catch (const ScriptError& error) {
      _mistake = error;
      // The items before the mistake stay. "a%" simply doesn't match "b", but throws for "a",
      // where the matcher gets to this item.
      _items.push_back({.Is = Kind::Mistake});
    }
  }
  const std::vector<Item>& Items() const { return _items; }
  const ScriptError& Mistake() const { return _mistake; }

 private:
  using Kind = Item::Kind;

  uint8_t Next() { return static_cast<uint8_t>(_text[_at++]); }
  bool Take(std::string_view signs) {
    const bool isThere = _text.substr(_at).starts_with(signs);
    if (isThere) _at += signs.size();
    return isThere;
  }

  Item ReadItem() {
    // The order of the tests matters: "()" must come before "(", and "%b", "%f" and "%1" before
    // `ReadLetter`, which would take them for plain letters.
    if (Take("()")) return {.Is = Kind::Place};
    if (Take("(")) return {.Is = Kind::Open};
    if (Take(")")) return {.Is = Kind::Close};
    if (_at + 1 == _text.size() && Take("$")) return {.Is = Kind::End};
    if (Take("%b")) {
      if (_at + 2 > _text.size()) {
        throw ScriptError("malformed pattern (missing arguments to '%b')");
      }
      const uint8_t first = Next();
      return {.Is = Kind::Balance, .First = first, .Last = Next()};
    }
    if (Take("%f")) {
      if (!Take("[")) throw ScriptError("missing '[' after '%f' in pattern");
      return {.Is = Kind::Frontier, .Allowed = ReadSet()};
    }
    if (_at + 1 < _text.size() && _text[_at] == '%' && IsDigit(_text[_at + 1])) {
      ++_at;
      return {.Is = Kind::Again, .First = static_cast<uint8_t>(Next() - '0')};
    }
    Item item{.Allowed = Take(".") ? Letters().set() : Take("[") ? ReadSet() : ReadLetter()};
    // Only a letter or a set can repeat. In "(a)*", the '*' becomes a letter item of its own.
    if (_at < _text.size() && std::string_view("*+-?").find(_text[_at]) != std::string_view::npos) {
      item.Repeat = static_cast<char>(Next());
    }
    return item;
  }

  // One, or a class of them.
  Letters ReadLetter() {
    if (!Take("%")) return Letters().set(Next());
    if (_at == _text.size()) throw ScriptError("malformed pattern (ends with '%')");
    static constexpr std::pair<char, int (*)(int)> classes[] = {
        {'a', std::isalpha}, {'c', std::iscntrl}, {'d', std::isdigit}, {'g', std::isgraph},
        {'l', std::islower}, {'p', std::ispunct}, {'s', std::isspace}, {'u', std::isupper},
        {'w', std::isalnum}, {'x', std::isxdigit}};
    const uint8_t name = Next();
    // Searches for the small letter, as a capital one like "%D" means the complement. A sign that
    // names no class stands for itself, so "%." is a dot.
    const auto* const found = std::ranges::find(classes, std::tolower(name),
                                                [](const auto& each) { return int{each.first}; });
    if (found == std::end(classes)) return Letters().set(name);
    Letters letters;
    for (size_t i = 0; i < letters.size(); ++i)
      letters[i] = found->second(static_cast<int>(i)) != 0;
    _steps.Add(letters.size());
    return std::isupper(name) ? ~letters : letters;
  }

  // What follows '['. The first letter belongs to it even when that is ']'.
  Letters ReadSet() {
    const bool isComplement = Take("^");
    Letters letters;
    do {
      if (_at == _text.size()) throw ScriptError("malformed pattern (missing ']')");
      _steps.Add(1);
      const std::string_view range = _text.substr(_at, 3);
      // "a-z" is a range, but not with '%' in front or ']' at the end: "[a-]" allows 'a' and '-'.
      // The `continue` still goes through the check for the closing ']'.
      if (range.size() < 3 || range[0] == '%' || range[1] != '-' || range[2] == ']') {
        letters |= ReadLetter();
        continue;
      }
      _at += 3;
      // A `uint8_t` counter would wrap after 255, and the loop wouldn't end. A range such as "z-a"
      // adds nothing.
      for (size_t i = static_cast<uint8_t>(range[0]); i <= static_cast<uint8_t>(range[2]); ++i)
        letters.set(i);
      _steps.Add(letters.size());
    } while (!Take("]"));
    return isComplement ? ~letters : letters;
  }

  const std::string_view _text;
  Steps& _steps;
  std::vector<Item> _items;
  ScriptError _mistake{""};
  size_t _at = 0;
};

// Captures are numbered by where they open. `End` only counts once the state is `Closed`; for a
// `Place`, `Begin` is the whole result.
struct Capture {
  enum class State : uint8_t { Open, Closed, Place };
  size_t Begin = 0;
  size_t End = 0;
  State Is = State::Open;
};

// Places in the text count from 0.
class Matcher {
 public:
  Matcher(std::string_view text, const Pattern& pattern, Steps& steps)
      : _text(text), _pattern(pattern), _items(pattern.Items()), _steps(steps) {}

  using End = std::optional<size_t>;

  // The end of the match that begins there.
  End Match(size_t begin) {
    _captures.clear();
    _depth = 0;
    return Rest(begin, 0);
  }
  const std::vector<Capture>& Captures() const { return _captures; }

 private:
  // Matches the items from that one on.
  End Rest(size_t at, size_t item) {
    if (++_depth > kMostDepth) throw ScriptError("pattern too complex");
    const End end = Follow(at, item);
    --_depth;
    return end;
  }

  // Simple items are matched in this loop and take no depth. Repeats and captures hand the
  // remaining items to `Rest` instead, so that they can try again or undo their change when those
  // fail.
  End Follow(size_t at, size_t i) {
    for (; i < _items.size(); ++i) {
      _steps.Add(1);
      const Item& item = _items[i];
      End next;
      switch (item.Is) {
        case Item::Kind::Letter:
          if (item.Repeat) return item.Repeat == '-' ? FewFirst(at, i) : ManyFirst(at, i);
          if (Fits(item, at)) next = at + 1;
          break;
        case Item::Kind::Open:
          return Open({at, at, Capture::State::Open}, i);
        case Item::Kind::Place:
          return Open({at, at, Capture::State::Place}, i);
        case Item::Kind::Close:
          return Close(at, i);
        case Item::Kind::Again:
          next = MatchAgain(at, item.First);
          break;
        case Item::Kind::Balance:
          next = MatchBalance(at, item);
          break;
        case Item::Kind::Frontier:
          // Takes no letter, but looks at both sides. At 0, `at - 1` wraps to the largest value,
          // for which `LetterAt` gives zero. So "%f[%a]" matches in front of "hi".
          if (!item.Allowed[LetterAt(at - 1)] && item.Allowed[LetterAt(at)]) next = at;
          break;
        case Item::Kind::End:
          if (at == _text.size()) next = at;
          break;
        case Item::Kind::Mistake:
          throw _pattern.Mistake();
      }
      if (!next) return {};
      at = *next;
    }
    return at;
  }

  // Before the text and behind it there is a zero.
  uint8_t LetterAt(size_t at) const {
    return at < _text.size() ? static_cast<uint8_t>(_text[at]) : uint8_t{0};
  }
  bool Fits(const Item& item, size_t at) const {
    return at < _text.size() && item.Allowed[LetterAt(at)];
  }

  // Takes as many letters as fit, then gives them back one by one until the rest matches. For
  // "a+a" on "aaa", `most` is 3; the rest fails at 3 and matches at 2.
  End ManyFirst(size_t at, size_t i) {
    const Item& item = _items[i];
    size_t most = at;
    while (Fits(item, most) && (item.Repeat != '?' || most == at)) {
      ++most;
      _steps.Add(1);
    }
    const size_t least = item.Repeat == '+' ? at + 1 : at;
    // Runs from `most` down to `least`. The test comes before the decrement, so the loop also ends
    // when `least` is 0. With '+' and no fitting letter it doesn't run.
    for (size_t next = most + 1; next-- > least;) {
      if (const End end = Rest(next, i + 1)) return end;
    }
    return {};
  }

  // Tries the rest first and takes one more letter only when that fails. "a-b" on "aab" fails at 0
  // and 1, matches at 2 and ends at 3.
  End FewFirst(size_t at, size_t i) {
    while (true) {
      if (const End end = Rest(at, i + 1)) return end;
      if (!Fits(_items[i], at)) return {};
      ++at;
    }
  }

  End Open(const Capture& capture, size_t i) {
    if (_captures.size() == kMostCaptures) throw ScriptError("too many captures");
    _captures.push_back(capture);
    const End end = Rest(capture.Begin, i + 1);
    // Later captures have removed themselves by now, so the last one is this. If it stayed, the
    // next attempt would number its captures wrongly.
    if (!end) _captures.pop_back();
    return end;
  }

  End Close(size_t at, size_t i) {
    size_t count = _captures.size();
    // Finds the innermost open capture. In "((a)b)", the first ')' closes number 2 and the second
    // one number 1.
    while (count > 0 && _captures[count - 1].Is != Capture::State::Open)
      --count;
    if (count == 0) throw ScriptError("invalid pattern capture");
    const size_t begin = _captures[count - 1].Begin;
    _captures[count - 1] = {begin, at, Capture::State::Closed};
    const End end = Rest(at, i + 1);
    // Another attempt may close it elsewhere. For "(a*)a" on "aa", closing at 2 fails, and closing
    // at 1 needs it open again.
    if (!end) _captures[count - 1].Is = Capture::State::Open;
    return end;
  }

  End MatchAgain(size_t at, size_t number) {
    if (number == 0 || number > _captures.size() ||
        _captures[number - 1].Is == Capture::State::Open) {
      throw ScriptError("invalid capture index %" + std::to_string(number));
    }
    const Capture& capture = _captures[number - 1];
    if (capture.Is == Capture::State::Place) return {};  // no text is like a number
    const std::string_view wanted = _text.substr(capture.Begin, capture.End - capture.Begin);
    _steps.Add(wanted.size());
    return _text.substr(at).starts_with(wanted) ? End(at + wanted.size()) : End();
  }

  End MatchBalance(size_t at, const Item& item) {
    if (at == _text.size() || LetterAt(at) != item.First) return {};
    for (size_t open = 1; ++at < _text.size();) {
      _steps.Add(1);
      // `Last` is tested first, so that with equal signs, as in "%b||", the second one ends the
      // text. For "%b()" on "(a(b)c)d", `open` goes 1, 2, 1, 0 and the answer is 7.
      if (LetterAt(at) == item.Last) {
        if (--open == 0) return at + 1;
      } else if (LetterAt(at) == item.First) {
        ++open;
      }
    }
    return {};
  }

  const std::string_view _text;
  const Pattern& _pattern;
  const std::vector<Item>& _items;
  Steps& _steps;
  std::vector<Capture> _captures;
  int _depth = 0;
};

// A match whose parts go to the stack.
class Found {
 public:
  Found(lua_State* lua, std::string_view text, const Matcher& matcher, size_t begin, size_t end)
      : _lua(lua), _text(text), _captures(matcher.Captures()), _begin(begin), _end(end) {}

  // 0 is the whole match. So is 1 when nothing was captured.
  void Push(size_t number) const {
    if (number == 0 || (number == 1 && _captures.empty())) return PushPart(_begin, _end);
    if (number > _captures.size()) {
      throw ScriptError("invalid capture index %" + std::to_string(number));
    }
    const Capture& capture = _captures[number - 1];
    if (capture.Is == Capture::State::Open) throw ScriptError("unfinished capture");
    if (capture.Is == Capture::State::Closed) return PushPart(capture.Begin, capture.End);
    lua_pushinteger(_lua, static_cast<lua_Integer>(capture.Begin) + 1);
  }

  int PushCaptures() const {
    const size_t count = std::max<size_t>(_captures.size(), 1);
    // Lua promises a C function 20 free slots, but there can be 32 captures.
    luaL_checkstack(_lua, static_cast<int>(count), "too many captures");
    for (size_t i = 1; i <= count; ++i)
      Push(i);
    return static_cast<int>(count);
  }

 private:
  void PushPart(size_t begin, size_t end) const {
    lua_pushlstring(_lua, _text.data() + begin, end - begin);
  }

  lua_State* const _lua;
  const std::string_view _text;
  const std::vector<Capture>& _captures;
  const size_t _begin;
  const size_t _end;
};

// The view points into Lua's string, so it holds only while the value stays where it is. A number
// at that index is turned into a string in place.
std::string_view TextAt(lua_State* lua, int index) {
  size_t length = 0;
  const char* const text = luaL_checklstring(lua, index, &length);
  return {text, length};
}

// The third argument. Behind the end of the text there is no match.
size_t PlaceToBegin(lua_State* lua, std::string_view text) {
  const lua_Integer place = luaL_optinteger(lua, 3, 1);
  const auto size = static_cast<lua_Integer>(text.size());
  // For a text of 5 letters, -2 gives 3, while 0 and -9 give 0. A place of 7 gives 6, beyond the
  // end, so the search loops don't start.
  return static_cast<size_t>(std::max<lua_Integer>(place < 0 ? place + size + 1 : place, 1)) - 1;
}

// The callers stop after one attempt if there was a '^'. `MatchNext` doesn't call this, so there
// the sign stands for itself.
bool TakeAnchor(std::string_view& pattern) {
  const bool isAnchored = pattern.starts_with('^');
  if (isAnchored) pattern.remove_prefix(1);
  return isAnchored;
}

// Scripts count from 1 and include the last letter, so begin 2 and end 5 become 3 and 5. An empty
// match at 2 becomes 3 and 2.
int PushPlace(lua_State* lua, size_t begin, size_t end) {
  lua_pushinteger(lua, static_cast<lua_Integer>(begin) + 1);
  lua_pushinteger(lua, static_cast<lua_Integer>(end));
  return 2;
}

int PushNothing(lua_State* lua) {
  lua_pushnil(lua);
  return 1;
}

int FindPlain(lua_State* lua, std::string_view text, std::string_view wanted) {
  Steps steps(lua);
  for (size_t at = PlaceToBegin(lua, text); at <= text.size(); ++at) {
    const std::string_view rest = text.substr(at);
    if (rest.size() < wanted.size()) break;
    const auto end = std::ranges::mismatch(wanted, rest).in1;
    if (end == wanted.end()) return PushPlace(lua, at, at + wanted.size());
    steps.Add(1 + static_cast<size_t>(end - wanted.begin()));
  }
  return PushNothing(lua);
}

int Search(lua_State* lua, std::string_view wanted, bool tellsPlace) {
  const std::string_view text = TextAt(lua, 1);
  Steps steps(lua);
  const bool isAnchored = TakeAnchor(wanted);
  const Pattern pattern(wanted, steps);
  Matcher matcher(text, pattern, steps);
  for (size_t begin = PlaceToBegin(lua, text); begin <= text.size(); ++begin) {
    if (const auto end = matcher.Match(begin)) {
      const Found found(lua, text, matcher, begin, *end);
      const int count = tellsPlace ? PushPlace(lua, begin, *end) : 0;
      // `find` adds captures behind the place, if there are some. `match` gives the whole match
      // when there are none.
      return tellsPlace && matcher.Captures().empty() ? count : count + found.PushCaptures();
    }
    if (isAnchored) break;
  }
  return PushNothing(lua);
}

int Find(lua_State* lua) {
  const std::string_view text = TextAt(lua, 1);
  const std::string_view wanted = TextAt(lua, 2);
  const bool isPlain = lua_toboolean(lua, 4) || wanted.find_first_of(kMagic) == wanted.npos;
  return isPlain ? FindPlain(lua, text, wanted) : Search(lua, wanted, true);
}

int Match(lua_State* lua) {
  return Search(lua, TextAt(lua, 2), false);
}

// The function that `gmatch` gives. It keeps the text, the pattern, where to go on, and where the
// last match has ended: no empty one follows there.
int MatchNext(lua_State* lua) {
  const std::string_view text = TextAt(lua, lua_upvalueindex(1));
  Steps steps(lua);
  const Pattern pattern(TextAt(lua, lua_upvalueindex(2)), steps);
  Matcher matcher(text, pattern, steps);
  const lua_Integer last = lua_tointeger(lua, lua_upvalueindex(4));
  auto begin = static_cast<size_t>(lua_tointeger(lua, lua_upvalueindex(3)));
  for (; begin <= text.size(); ++begin) {
    const auto end = matcher.Match(begin);
    // For "a*" on "baac", the calls give "", "aa" and "". The empty matches at 0 and 3 that would
    // follow are skipped, as they end where the last match did.
    if (!end || static_cast<lua_Integer>(*end) == last) continue;
    lua_pushinteger(lua, static_cast<lua_Integer>(*end));
    lua_copy(lua, -1, lua_upvalueindex(3));
    lua_replace(lua, lua_upvalueindex(4));
    return Found(lua, text, matcher, begin, *end).PushCaptures();
  }
  return 0;
}

// A text stands for a match, with its captures where it has "%1".
void AddText(lua_State* lua, luaL_Buffer& result, const Found& found) {
  const std::string_view text = TextAt(lua, 3);
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] != '%') {
      luaL_addchar(&result, text[i]);
      continue;
    }
    const char next = ++i < text.size() ? text[i] : '\0';
    if (next == '%') {
      luaL_addchar(&result, next);
    } else if (IsDigit(next)) {
      found.Push(static_cast<size_t>(next - '0'));
      // Also pops the value, as the buffer needs the stack back at the height where it left it.
      luaL_addvalue(&result);
    } else {
      throw ScriptError("invalid use of '%' in replacement string");
    }
  }
}

// What a table or a function has for the match; without anything it stays.
void AddAnswer(lua_State* lua, luaL_Buffer& result, const Found& found) {
  if (lua_type(lua, 3) == LUA_TTABLE) {
    found.Push(1);
    lua_gettable(lua, 3);
  } else {
    lua_pushvalue(lua, 3);
    lua_call(lua, found.PushCaptures(), 1);
  }
  if (!lua_toboolean(lua, -1)) {
    lua_pop(lua, 1);
    found.Push(0);
  } else if (!lua_isstring(lua, -1)) {
    throw ScriptError(std::string("invalid replacement value (a ") + luaL_typename(lua, -1) + ")");
  }
  luaL_addvalue(&result);
}

int Replace(lua_State* lua) {
  const std::string_view text = TextAt(lua, 1);
  std::string_view wanted = TextAt(lua, 2);
  const int type = lua_type(lua, 3);
  const bool isText = type == LUA_TSTRING || type == LUA_TNUMBER;
  luaL_argexpected(lua, isText || type == LUA_TTABLE || type == LUA_TFUNCTION, 3,
                   "string/function/table");
  const lua_Integer most = luaL_optinteger(lua, 4, LUA_MAXINTEGER);
  Steps steps(lua);
  const bool isAnchored = TakeAnchor(wanted);
  const Pattern pattern(wanted, steps);
  Matcher matcher(text, pattern, steps);

  luaL_Buffer result;
  luaL_buffinit(lua, &result);
  lua_Integer count = 0;
  size_t at = 0;
  std::optional<size_t> last;
  while (count < most) {
    const auto end = matcher.Match(at);
    // An empty match right behind the last one doesn't count, and a letter is copied instead.
    // Replacing "a*" by "-" in "baac" gives "-b-c-" and a count of 3.
    if (end && end != last) {
      const Found found(lua, text, matcher, at, *end);
      isText ? AddText(lua, result, found) : AddAnswer(lua, result, found);
      // Comes after `AddText`, which has turned a number into a string; the raw length of a number
      // would be 0. Functions are calls, which the interpreter sees itself.
      if (isText) steps.Add(lua_rawlen(lua, 3));
      ++count;
      last = end;
      at = *end;
    } else if (at < text.size()) {
      luaL_addchar(&result, text[at++]);
    } else {
      break;
    }
    if (isAnchored) break;
  }
  // Keeps what the loop hasn't reached because of `most` or the anchor. If `most` is 0 or less,
  // that is the whole text.
  luaL_addlstring(&result, text.data() + at, text.size() - at);
  luaL_pushresult(&result);
  lua_pushinteger(lua, count);
  return 2;
}

template <int function(lua_State*)>
int Guard(lua_State* lua) {
  return Guarded(lua, [lua] { return function(lua); });
}

int MatchEach(lua_State* lua) {
  const size_t begin = PlaceToBegin(lua, TextAt(lua, 1));
  // Called for its check, and to turn a number into a string before the closure keeps it.
  TextAt(lua, 2);
  lua_settop(lua, 2);
  lua_pushinteger(lua, static_cast<lua_Integer>(begin));
  // No match ends at -1, so even an empty one at the very beginning counts.
  lua_pushinteger(lua, -1);
  lua_pushcclosure(lua, Guard<MatchNext>, 4);
  return 1;
}

}  // namespace

void OpenTextSearch(lua_State* lua) {
  static constexpr luaL_Reg functions[] = {{"find", Guard<Find>},
                                           {"match", Guard<Match>},
                                           {"gmatch", MatchEach},
                                           {"gsub", Guard<Replace>},
                                           {nullptr, nullptr}};
  // Overwrites the standard functions of the same names, so the string library's table must
  // already be on top of the stack.
  luaL_setfuncs(lua, functions, 0);
}

}  // namespace Brannick::Scripting
