#include "platform/content/content_syntax.h"

#include <algorithm>

#include "base/text.h"
#include "platform/content/content_error.h"

namespace Platform {
namespace {

constexpr int kMaxDepth = 200;
constexpr size_t kMaxSize = 16 << 20;
constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";  // some editors begin a text with it

constexpr bool IsWordCharacter(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' ||
         c == '-' || c == '+' || c == '.';
}

// A double colon is a part of class names, a single one ends a field's name.
size_t WordLength(std::string_view text) {
  size_t end = 0;
  while (end < text.size()) {
    if (IsWordCharacter(text[end])) {
      ++end;
    } else if (text[end] == ':' && text.substr(end).starts_with("::")) {
      end += 2;
    } else {
      break;
    }
  }
  return end;
}

class Parser {
 public:
  Parser(std::string_view text, std::string_view file) : _rest(text), _file(file) {
    if (text.size() > kMaxSize) Fail("the text is too large");
    if (!Base::IsValidUtf8(text)) Fail("the text is not valid UTF-8");
    if (_rest.starts_with(kByteOrderMark)) _rest.remove_prefix(kByteOrderMark.size());
  }

  std::vector<ContentObject> Parse() {
    std::vector<ContentObject> objects;
    while (SkipSpace(), !_rest.empty()) {
      if (TakeWord("'object'") != "object") Fail("only objects are allowed here");
      ParseObject(objects.emplace_back());
    }
    return objects;
  }

  std::vector<ContentField> ParseRecord() {
    Expect('{');
    std::vector<ContentField> fields;
    ParseFields(fields);
    if (SkipSpace(), !_rest.empty()) Fail("unexpected text after the record");
    return fields;
  }

 private:
  // Counts how deep the text is nested.
  class Level {
   public:
    explicit Level(Parser& parser) : _depth(parser._depth) {
      if (++_depth > kMaxDepth) parser.Fail("the text is nested too deeply");
    }
    ~Level() { --_depth; }

   private:
    int& _depth;
  };

  [[noreturn]] void Fail(std::string_view reason) const {
    throw ContentError(_file, _line, reason);
  }
  [[noreturn]] void FailToFind(std::string_view expected) const {
    Fail(_rest.empty() ? "unexpected end of the text, expected " + std::string(expected)
                       : "expected " + std::string(expected));
  }

  // Parses everything directly into the result, since moving it there would take as long as
  // parsing.
  void ParseObject(ContentObject& object) {
    const Level level(*this);
    SkipSpace();
    object.Line = _line;
    object.Name = TakeQuoted("the object's name in quotes");
    Expect('{');
    while (!TakeIf('}')) {
      const int line = _line;
      std::string word =
          IsNext('"') ? TakeQuoted("") : std::string(TakeWord("a component, an object or '}'"));
      if (word == "object" && IsNext('"')) {
        ParseObject(object.Children.emplace_back());
      } else if (TakeIf(':')) {
        ContentField& property = object.Properties.emplace_back();
        property.Name = std::move(word);
        ParseValue(property.Value);
      } else {
        Expect('{');
        ContentComponent& component = object.Components.emplace_back();
        component.Class = std::move(word);
        component.Line = line;
        ParseFields(component.Fields);
      }
    }
  }

  // Parses fields up to the closing brace.
  void ParseFields(std::vector<ContentField>& fields) {
    const Level level(*this);
    while (!TakeIf('}')) {
      if (fields.empty()) fields.reserve(4);
      ContentField& field = fields.emplace_back();
      field.Name = TakeWord("a field or '}'");
      Expect(':');
      ParseValue(field.Value);
    }
  }

  void ParseValue(ContentValue& value) {
    using enum ContentValue::Form;
    const Level level(*this);
    SkipSpace();
    value.Line = _line;
    if (IsNext('"')) {
      value.Is = Text;
      value.Text = TakeQuoted("");
      if (!_rest.empty() && _rest.front() == '.') ParseCall(value);
    } else if (TakeIf('[')) {
      value.Is = List;
      while (!TakeIf(']'))
        ParseValue(value.Items.emplace_back());
    } else if (TakeIf('{')) {
      value.Is = Record;
      ParseFields(value.Fields);
    } else if (TakeIf('(')) {
      value.Is = Numbers;
      value.Text = TakeUpTo(')');
    } else {
      value.Text = TakeWord("a value");
    }
  }

  void ParseCall(ContentValue& value) {
    _rest.remove_prefix(1);
    value.Is = ContentValue::Form::Call;
    value.Operation = TakeWord("the name of an operation");
    Expect('(');
    if (TakeIf(')')) return;
    ParseValue(value.Items.emplace_back());
    Expect(')');
  }

  void SkipSpace() {
    while (!_rest.empty()) {
      const char next = _rest.front();
      if (next == '#') {
        _rest.remove_prefix(std::min(_rest.find('\n'), _rest.size()));
      } else if (next == ' ' || next == '\t' || next == '\r' || next == '\n' || next == ',') {
        if (next == '\n') ++_line;
        _rest.remove_prefix(1);
      } else {
        break;
      }
    }
  }

  bool IsNext(char character) {
    SkipSpace();
    return !_rest.empty() && _rest.front() == character;
  }

  bool TakeIf(char character) {
    if (!IsNext(character)) return false;
    _rest.remove_prefix(1);
    return true;
  }

  void Expect(char character) {
    if (!TakeIf(character)) FailToFind(std::string("'") + character + "'");
  }

  std::string_view TakeWord(std::string_view expected) {
    SkipSpace();
    const std::string_view word = _rest.substr(0, WordLength(_rest));
    if (word.empty()) FailToFind(expected);
    _rest.remove_prefix(word.size());
    return word;
  }

  template <class IsEnd>
  size_t LengthUntil(const IsEnd& isEnd) const {
    return static_cast<size_t>(std::ranges::find_if(_rest, isEnd) - _rest.begin());
  }

  std::string_view TakeUpTo(char end) {
    const size_t length = LengthUntil([end](char c) { return c == end || c == '\n'; });
    if (length == _rest.size() || _rest[length] != end) {
      Fail(std::string("missing '") + end + "' on this line");
    }
    const std::string_view taken = _rest.substr(0, length);
    _rest.remove_prefix(length + 1);
    return taken;
  }

  std::string TakeQuoted(std::string_view expected) {
    if (!TakeIf('"')) FailToFind(expected);
    std::string text;
    while (true) {
      const size_t length = LengthUntil([](char c) { return c == '"' || c == '\\' || c == '\n'; });
      if (length == _rest.size() || _rest[length] == '\n') {
        Fail("missing closing quote on this line");
      }
      const char end = _rest[length];
      text += _rest.substr(0, length);
      _rest.remove_prefix(length + 1);
      if (end == '"') return text;
      text += TakeEscaped();
    }
  }

  char TakeEscaped() {
    const char code = _rest.empty() ? '\0' : _rest.front();
    if (!_rest.empty()) _rest.remove_prefix(1);
    switch (code) {
      case 'n':
        return '\n';
      case 't':
        return '\t';
      case 'r':
        return '\r';
      case '"':
      case '\\':
        return code;
      default:
        Fail("after \\ only n, t, r, \" and \\ are allowed");
    }
  }

  std::string_view _rest;
  std::string_view _file;
  int _line = 1;
  int _depth = 0;
};

}  // namespace

std::vector<ContentObject> ParseContent(std::string_view text, std::string_view file) {
  return Parser(text, file).Parse();
}

std::vector<ContentField> ParseContentRecord(std::string_view text, std::string_view file) {
  return Parser(text, file).ParseRecord();
}

std::string QuoteContent(std::string_view text) {
  std::string quoted = "\"";
  for (const char c : text) {
    switch (c) {
      case '\n':
        quoted += "\\n";
        break;
      case '\t':
        quoted += "\\t";
        break;
      case '\r':
        quoted += "\\r";
        break;
      case '"':
      case '\\':
        quoted += '\\';
        [[fallthrough]];
      default:
        quoted += c;
    }
  }
  return quoted + '"';
}

}  // namespace Platform
