/*
 * Converts between drawn boards and real ones, and turns recorded commands into text. `ReadRows`
 * splits a picture into cells, from which `TestGrid` takes the board's size and then its items.
 * `Picture` goes the other way, and `Tidy` brings a drawing into the same layout, so that the two
 * strings can be compared.
 */
#include "tests/support/battle/test_grid.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "base/text.h"
#include "battle/engine/grid/factory_grid_items.h"

namespace Brannick::Core::Battle {

namespace {

// A letter's index is cast to `ElementColor` and back, so the order must match the enum's values:
// "b" is at index 3 and becomes the colour with value 3.
constexpr std::string_view kTileLetters = "rgybp";

using Rows = std::vector<std::vector<std::string>>;

Rows ReadRows(std::string_view picture) {
  Rows rows;
  for (const std::string_view line : Base::Split(picture, "\n")) {
    // Reading word by word drops indentation and repeated spaces.
    std::istringstream words{std::string(line)};
    std::vector<std::string> row;
    for (std::string word; words >> word;)
      row.push_back(word);
    // Skips blank lines, such as the first and last ones of a raw string literal, which would
    // otherwise count as rows.
    if (!row.empty()) rows.push_back(row);
  }
  return rows;
}

Point2Int SizeOf(const Rows& rows) {
  // All rows need the same length, because the constructor looks up a cell for every slot of the
  // rectangle. A picture without rows gives a size of 0 by 0.
  for (const std::vector<std::string>& row : rows) {
    if (row.size() != rows[0].size()) throw std::logic_error("the rows differ in length");
  }
  return {static_cast<std::int32_t>(rows.empty() ? 0 : rows[0].size()),
          static_cast<std::int32_t>(rows.size())};
}

Ref<ItemBase> ReadItem(std::string_view text) {
  if (text == "^") return New<ItemsGenerator>();
  // Text that is longer than one character, or isn't one of the letters, is left to the factory.
  const std::size_t color = text.size() == 1 ? kTileLetters.find(text[0]) : kTileLetters.npos;
  if (color != kTileLetters.npos) return New<ColorItem>(static_cast<ElementColor>(color));
  return FactoryGridItems().GetInstance(text);
}

std::string Write(const Slot& slot) {
  std::string text;
  for (const ItemBase* const item : slot.GetItems({&ItemsGenerator::kClass})) {
    // An item over several slots is written only in its first one; its other slots show a dot
    // unless they hold something else.
    if (item->Slots().front() != &slot) continue;
    if (!text.empty()) text += '+';
    const ColorItem* const tile = item->As<ColorItem>();
    text += tile ? std::string(1, kTileLetters[static_cast<std::size_t>(tile->Color())])
                 : item->GetItemStateAsString();
  }
  return text.empty() ? "." : text;
}

}  // namespace

// The picture is read twice, since the grid needs its size before the body can place the items.
TestGrid::TestGrid(std::string_view picture, List<ItemProbability> generated)
    : grid(gatherer, SizeOf(ReadRows(picture)), New<ItemsGenerator>(std::move(generated)), random) {
  const Rows rows = ReadRows(picture);
  for (Slot* const slot : grid.GetAllSlots()) {
    const Point2Int at = slot->Position();
    const std::string& cell = rows[static_cast<std::size_t>(at.Y)][static_cast<std::size_t>(at.X)];
    if (cell == ".") continue;
    // Parts are added from left to right, so "b+CH;2" adds the tile first and then the item on it.
    for (const std::string_view text : Base::Split(cell, "+")) {
      const Ref<ItemBase> item = ReadItem(text);
      if (!item || !grid.AddItem(at, *item)) {
        throw std::logic_error("can't put " + std::string(text) + " at " + at.ToString());
      }
    }
  }
}

List<ItemProbability> TestGrid::AllTiles() {
  List<ItemProbability> tiles;
  for (const ElementColor color : ElementColorExtensions::AllColors)
    tiles.push_back({&ColorItem::kClass, {color}, 1});
  return tiles;
}

std::string Picture(const BattleGrid& grid) {
  std::string picture;
  // Relies on getting the slots row by row from left to right. A slot with X = 0 starts a new
  // line, except in the first row.
  for (const Slot* const slot : grid.GetAllSlots()) {
    if (slot->Position().X > 0) {
      picture += ' ';
    } else if (slot->Position().Y > 0) {
      picture += '\n';
    }
    picture += Write(*slot);
  }
  return picture;
}

std::string Tidy(std::string_view picture) {
  std::string tidy;
  for (const std::vector<std::string>& row : ReadRows(picture)) {
    if (!tidy.empty()) tidy += '\n';
    tidy += Base::Join(row, " ");
  }
  return tidy;
}

std::vector<std::string> RecordNames(const CommandList& commands) {
  std::vector<std::string> names;
  for (const Ref<ICommand>& command : commands)
    names.emplace_back(command->Class().name);
  return names;
}

std::vector<std::string> RecordTexts(const CommandList& commands) {
  std::vector<std::string> texts;
  for (const Ref<ICommand>& command : commands)
    texts.push_back(command->ToString());
  return texts;
}

}  // namespace Brannick::Core::Battle
