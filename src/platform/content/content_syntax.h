#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Platform {

struct ContentField;

// A value as it is written, before its type is known.
struct ContentValue {
  enum class Form : uint8_t {
    Word,     // true, -12, Left, none
    Text,     // "any text", also the path of an object
    Numbers,  // (1, 2.5)
    List,     // [...]
    Record,   // {...}
    Call,     // "path".Operation(argument)
  };

  Form Is = Form::Word;
  int Line = 0;
  std::string Text = {};                 // of a call: the path
  std::string Operation = {};            // of a call
  std::vector<ContentValue> Items = {};  // of a list; the argument of a call, if it has any
  std::vector<ContentField> Fields;      // of a record
};

struct ContentField {
  std::string Name;
  ContentValue Value;
};

struct ContentComponent {
  std::string Class;
  int Line = 0;
  std::vector<ContentField> Fields;
};

struct ContentObject {
  std::string Name;
  int Line = 0;
  std::vector<ContentField> Properties = {};
  std::vector<ContentComponent> Components = {};
  std::vector<ContentObject> Children = {};
};

// Parses a layout, which is a text that describes trees of objects:
//
//   # A popup with a title.
//   object "Alert" {
//     active: false
//     AlertPanel {
//       _title: "Alert/Title"
//       _delay: 0.5
//       _onClosed: ["Alert".Leave() "Alert/Title".SetText("Closed")]
//     }
//     object "Title" {
//       Label { _text: "Hello" }
//     }
//   }
//
// Commas count as spaces. Throws a ContentError that names the file.
std::vector<ContentObject> ParseContent(std::string_view text, std::string_view file);
// Parses a text that is a single record, with its fields in braces. Throws like ParseContent.
std::vector<ContentField> ParseContentRecord(std::string_view text, std::string_view file);

// Puts a text into quotes, as ParseContent reads it.
std::string QuoteContent(std::string_view text);

}  // namespace Platform
