#pragma once

// The languages that the game speaks, in the order in which players choose them: the name, the
// number by which devices remember it, the code that locales and the files in content/texts have,
// and the field of a text's row. content/compile.py reads this list, too.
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
