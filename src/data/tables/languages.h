#pragma once

// The languages of the game, in the order in which players can choose them: name, number in the
// settings of devices, code in locales and in content/texts, field for the translation in the rows
// of texts. content/compile.py reads this list, too.
// clang-format off
#define EACH_LANGUAGE(USE)           \
  USE(English, 10, "en", Value)      \
  USE(German, 15, "de", ValueDE)     \
  USE(French, 14, "fr", ValueFR)     \
  USE(Spanish, 34, "es", ValueES)    \
  USE(Italian, 21, "it", ValueIT)    \
  USE(Portuguese, 28, "pt", ValuePT) \
  USE(Polish, 27, "pl", ValuePL)     \
  USE(Russian, 30, "ru", ValueRU)    \
  USE(Japanese, 22, "ja", ValueJP)
// clang-format on
