#include "base/json_value.h"

#include <simdjson.h>

#include "base/json_writer.h"

namespace Base {

namespace {

using simdjson::ondemand::json_type;

// The parser returns numbers as raw text, so check their syntax: -1.5e+3 is valid; 01, 1. and .5
// aren't.
bool IsNumber(std::string_view text) {
  const auto takeDigits = [&text] {
    const std::size_t count = std::min(text.find_first_not_of("0123456789"), text.size());
    text.remove_prefix(count);
    return count > 0;
  };
  const auto take = [&text](std::string_view characters) {
    const bool isThere = !text.empty() && characters.find(text[0]) != characters.npos;
    text.remove_prefix(isThere);
    return isThere;
  };
  take("-");
  if (!take("0") && !takeDigits()) return false;
  if (take(".") && !takeDigits()) return false;
  if (take("eE")) {
    take("+-");
    if (!takeDigits()) return false;
  }
  return text.empty();
}

}  // namespace

class JsonDocument::Parser {
 public:
  Parser(JsonDocument& document, std::string_view text)
      : _nodes(document._nodes), _texts(document._texts) {
    if (text.starts_with("\uFEFF")) text.remove_prefix(3);
    // The text is parsed as the only item of an array, so that a single number can be read like any
    // other value.
    _source.reserve(text.size() + 2 + simdjson::SIMDJSON_PADDING);
    _source.append(1, '[').append(text).append(1, ']');
    _texts.reserve(text.size());
  }

  void Parse() {
    // Making the parser's buffers takes longer than reading a short text, so the parser for short
    // texts is kept.
    static thread_local simdjson::ondemand::parser forShortTexts;
    simdjson::ondemand::parser forLongText;
    auto& parser = _source.size() < 10'000 ? forShortTexts : forLongText;
    simdjson::ondemand::document all =
        parser.iterate(_source.data(), _source.size(), _source.capacity());
    int count = 0;
    for (simdjson::ondemand::value value : all.get_array()) {
      if (count++ == 0) Add({}, value);
    }
    const bool isAtEnd = all.current_location().error() == simdjson::OUT_OF_BOUNDS;
    if (count != 1 || !isAtEnd) throw JsonError({}, "one value is expected");
  }

 private:
  void Add(Slice name, simdjson::ondemand::value value) {
    const std::size_t index = _nodes.size();
    _nodes.push_back({.name = name});
    switch (value.type()) {
      case json_type::null:
        if (!value.is_null()) throw simdjson::simdjson_error(simdjson::N_ATOM_ERROR);
        break;
      case json_type::boolean:
        Fill(index, JsonKind::Flag, value.get_bool() ? "true" : "false");
        break;
      case json_type::number:
        AddNumber(index, value.raw_json_token());
        break;
      case json_type::string:
        Fill(index, JsonKind::Text, value.get_string());
        break;
      case json_type::array:
        _nodes[index].kind = JsonKind::Array;
        Enter();
        for (simdjson::ondemand::value item : value.get_array())
          Add({}, item);
        --_depth;
        break;
      case json_type::object:
        _nodes[index].kind = JsonKind::Object;
        Enter();
        for (simdjson::ondemand::field member : value.get_object()) {
          const Slice memberName = Keep(member.unescaped_key());
          Add(memberName, member.value());
        }
        --_depth;
        break;
      default:  // not a JSON value; newer versions of simdjson have a type for this case
        throw simdjson::simdjson_error(simdjson::TAPE_ERROR);
    }
    _nodes[index].next = static_cast<std::uint32_t>(_nodes.size());
  }

  void AddNumber(std::size_t index, std::string_view token) {
    token = token.substr(0, token.find_last_not_of(" \t\r\n") + 1);
    if (!IsNumber(token)) throw simdjson::simdjson_error(simdjson::NUMBER_ERROR);
    Fill(index, JsonKind::Number, token);
  }

  void Enter() {
    if (_depth++ == kMaxJsonDepth) throw simdjson::simdjson_error(simdjson::DEPTH_ERROR);
  }

  void Fill(std::size_t index, JsonKind kind, std::string_view text) {
    _nodes[index].kind = kind;
    _nodes[index].text = Keep(text);
  }

  Slice Keep(std::string_view text) {
    const Slice slice = {static_cast<std::uint32_t>(_texts.size()),
                         static_cast<std::uint32_t>(text.size())};
    _texts += text;
    return slice;
  }

  std::vector<Node>& _nodes;
  std::string& _texts;
  std::string _source;
  int _depth = 0;
};

JsonDocument::JsonDocument(std::string_view text) {
  try {
    Parser(*this, text).Parse();
  } catch (const simdjson::simdjson_error& error) {
    throw JsonError(_nodes.empty() ? "" : PathTo(static_cast<std::uint32_t>(_nodes.size() - 1)),
                    error.what());
  }
}

// Also works after a syntax error. The arrays and objects that contain the error are incomplete
// then, and have a `next` of 0.
std::string JsonDocument::PathTo(std::uint32_t node) const {
  std::string path;
  for (std::uint32_t parent = 0; parent != node;) {
    const bool isArray = _nodes[parent].kind == JsonKind::Array;
    std::uint32_t child = parent + 1;
    std::size_t index = 0;
    for (; _nodes[child].next != 0 && _nodes[child].next <= node; child = _nodes[child].next)
      ++index;
    if (isArray) {
      path += "[" + std::to_string(index) + "]";
    } else {
      path += (path.empty() ? "" : ".") + std::string(At(_nodes[child].name));
    }
    parent = child;
  }
  return path;
}

std::optional<JsonValue> JsonValue::Find(std::string_view name) const {
  std::optional<JsonValue> found;
  if (Kind() != JsonKind::Object) return found;
  for (const JsonValue member : *this) {
    if (member.Name() == name) found = member;
  }
  return found;
}

void JsonValue::Refuse(std::string_view reason) const {
  throw JsonError(_document->PathTo(_place), reason);
}

void JsonValue::Expect(JsonKind kind) const {
  if (Kind() == kind) return;
  static constexpr std::array<std::string_view, 6> names = {
      "null", "true or false", "a number", "a string", "an array", "an object"};
  Refuse(std::string(names[static_cast<std::size_t>(kind)]) + " is expected");
}

void WriteJson(JsonWriter& writer, const JsonValue& value) {
  switch (value.Kind()) {
    case JsonKind::Null:
      return writer.Null();
    case JsonKind::Flag:
    case JsonKind::Number:
      return writer.Token(value.Text());
    case JsonKind::Text:
      return writer.Text(value.Text());
    case JsonKind::Array:
      writer.BeginArray();
      for (const JsonValue item : value)
        writer.Write(item);
      return writer.EndArray();
    case JsonKind::Object:
      writer.BeginObject();
      for (const JsonValue member : value)
        writer.Member(member.Name(), member);
      return writer.EndObject();
  }
}

std::size_t Detail::FindJsonName(std::span<const std::string_view> names, std::string_view name,
                                 std::size_t likely) {
  if (likely < names.size() && names[likely] == name) return likely;
  return static_cast<std::size_t>(std::ranges::find(names, name) - names.begin());
}

}  // namespace Base
