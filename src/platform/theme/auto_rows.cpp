#include "platform/theme/auto_rows.h"

#include <algorithm>

#include "platform/fields/class_info.h"
#include "platform/scene/game_object.h"
#include "platform/theme/theme.h"
#include "platform/ui/grid_layout_group.h"
#include "platform/ui/label.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/selectable.h"

namespace Platform {
namespace {

const Registered<AutoRows> registered;

constexpr int kPartsThatNeedAFrame = 3;
constexpr size_t kPartsInHalfARow = 2;  // largest number of parts in a card that takes half a row
constexpr size_t kButtonsInRow = 3;
constexpr float kNameHeight = 1.4F;  // relative to the font size
constexpr float kRoomBelowName = 5;  // in units, if the part below the name has a frame
constexpr float kTextLine = 1.37F;
constexpr float kNarrowestHalf = 190;  // smallest width of a part that takes half a row, in units
constexpr float kSmallestList = 160;
constexpr float kHighestWhole = 260;  // largest height of a list that is shown without scrolling
constexpr float kSmallestRoom = 8;
constexpr float kBelowRibbon = 30;  // height of the title ribbon's part that is inside the window

bool ShowsNameAbove(AutoKind kind) {
  return kind == AutoKind::Text || kind == AutoKind::Slider || kind == AutoKind::Field ||
         kind == AutoKind::DropDown;
}

float NameHeight(const AutoPart& part) {
  if (!part.ShowsName()) return 0;
  const float height = Theme::Current().NameSize * kNameHeight;
  return part.Kind() == AutoKind::Text ? height : height + kRoomBelowName;
}

// Returns the height of all items of a list, or 0 if they aren't in a GridLayoutGroup.
float HeightOfItems(const AutoPart& list) {
  const ScrollView* const view = list.Object().Get<ScrollView>();
  const RectTransform* const content = view ? view->Content() : nullptr;
  const bool isThere = content && content->Object().Get<GridLayoutGroup>();
  return isThere ? Layout::SizesOf(*content, Axis::Vertical).Preferred : 0;
}

bool IsSeenWhole(const AutoPart& list) {
  const float height = HeightOfItems(list);
  return height > 0 && height <= kHighestWhole;
}

float HeightOf(const AutoPart& part, bool isOnScreen) {
  const Theme& theme = Theme::Current();
  if (part.Kind() == AutoKind::Drawn) return part.Rectangle().Height();
  const float wanted = Layout::SizesOf(part.Rectangle(), Axis::Vertical).Preferred;
  if (part.KeepsSize()) return wanted > 0 ? wanted : part.Rectangle().Height();
  switch (part.Kind()) {
    case AutoKind::Text:
      return std::max(wanted, theme.TextSize * kTextLine) + NameHeight(part);
    case AutoKind::Picture:
      return theme.PictureSize;
    case AutoKind::Button:
    case AutoKind::Tab:
      return isOnScreen ? theme.ButtonHeight : theme.ToggleHeight;
    case AutoKind::Toggle:
      return theme.ToggleHeight;
    case AutoKind::Slider:
    case AutoKind::ScrollBar:
      return theme.StateHeight + NameHeight(part);
    case AutoKind::Field:
    case AutoKind::DropDown:
      return theme.FieldHeight + NameHeight(part);
    case AutoKind::State:
      return theme.StateHeight;
    case AutoKind::List:
      return IsSeenWhole(part) ? HeightOfItems(part) : kSmallestList;
    default:
      return std::max(wanted, kSmallestRoom);
  }
}

float FlexibilityOf(const AutoPart& part) {
  if (part.Kind() == AutoKind::List) return IsSeenWhole(part) ? 0 : 1;
  // This value is tiny, so that lists get nearly all of the free height.
  if (part.Kind() == AutoKind::Room) return 0.001F;
  return Layout::SizesOf(part.Rectangle(), Axis::Vertical).Flexible;
}

}  // namespace

bool IsWayOut(std::string_view name) {
  return name == "Close" || name == "Back" || name == "Leave";
}

bool AutoRows::IsScreen() const {
  const AutoPart* const self = Object().Get<AutoPart>();
  return self && (self->Kind() == AutoKind::Screen || self->Kind() == AutoKind::Window);
}

bool AutoRows::HasHead() const {
  return IsScreen() && !Object().Get<AutoPart>()->Name().empty();
}

bool AutoRows::IsNarrow() const {
  return Rectangle().Width() < Theme::Current().NarrowCard;
}

float AutoRows::HeadHeight() const {
  const bool isWindow = Object().Get<AutoPart>()->Kind() == AutoKind::Window;
  return isWindow ? kBelowRibbon : Theme::Current().ToggleHeight;
}

float AutoRows::Edge() const {
  const Theme& theme = Theme::Current();
  if (_isBare) return 0;
  if (IsScreen()) return theme.Edge;
  const AutoPart* const self = Object().Get<AutoPart>();
  const bool isCard = _isFramed || (self && self->PlacedBy() == AutoPlace::Copied);
  return !isCard ? 0 : IsNarrow() ? theme.Gap * 0.8F : theme.Padding;
}

void AutoRows::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  _parts.clear();
  _rows.clear();  // the old rows may refer to destroyed parts
  const AutoPart* const self = Object().Get<AutoPart>();
  const bool isRoom = self && self->Kind() == AutoKind::Room;
  int shown = 0;
  for (const Handle<RectTransform>& child : Children()) {
    AutoPart* const part = child->Object().Get<AutoPart>();
    if (part && isRoom && !part->IsLeftAlone()) {
      _parts.clear();  // other code fills this room and places its parts
      break;
    }
    if (!part || (!part->IsInRows() && !isRoom)) continue;
    _parts.push_back(part);
    if (part->Kind() != AutoKind::Room) ++shown;
  }
  const bool standsOut = shown >= kPartsThatNeedAFrame || Object().Get<Selectable>();
  _isFramed = self && self->Kind() == AutoKind::Card && standsOut;
  _isBare = shown == 0 && !HasHead();
  SetLayoutInput(Axis::Horizontal, 0, 0, 1);
}

// Whether the rows contain a list. Lists get the full width, so that they need fewer lines.
bool AutoRows::HoldsList(const AutoRows& rows) {
  return std::ranges::any_of(rows._parts, [](const AutoPart* part) {
    const AutoRows* const inner = part->Object().Get<AutoRows>();
    return part->Kind() == AutoKind::List || (inner && HoldsList(*inner));
  });
}

bool AutoRows::FitsHalf(const AutoPart& part, float width) const {
  const float half = (width - Theme::Current().Gap) / 2;
  if (half < kNarrowestHalf) return false;
  switch (part.Kind()) {
    case AutoKind::Text:
      return Layout::SizesOf(part.Rectangle(), Axis::Horizontal).Preferred <= half;
    case AutoKind::Toggle:
    case AutoKind::State:
      return true;
    case AutoKind::Card: {
      const AutoRows* const rows = part.Object().Get<AutoRows>();
      return rows && rows->_parts.size() <= kPartsInHalfARow && rows->FlexibleHeight() <= 0 &&
             !HoldsList(*rows);
    }
    default:
      return false;
  }
}

void AutoRows::AddWhole(AutoPart& part, float width, Band band) {
  _rows.push_back({.Band = band, .Kind = part.Kind(), .Cells = {{&part, 0, width}}});
}

// Adds a part that needs only half a row. If the previous part of the same kind has a free half
// beside it, and no card or list comes after that part, the new part is placed there. Otherwise it
// starts a new row.
void AutoRows::AddHalf(AutoPart& part, float width) {
  const float half = (width - Theme::Current().Gap) / 2;
  for (size_t i = _rows.size(); i-- > 0 && _rows[i].Band == Band::Middle;) {
    Row& row = _rows[i];
    const bool isOpen =
        row.Kind == part.Kind() && row.Cells.size() == 1 && row.Cells[0].Width == half;
    if (isOpen) {
      row.Cells.push_back({&part, width - half, half});
      return;
    }
    if (row.Kind == part.Kind() || row.Kind == AutoKind::Card || row.Kind == AutoKind::List) break;
  }
  AddWhole(part, half);
}

// Adds pictures. Texts that follow a single picture are placed beside it, otherwise pictures are
// centred. Returns the index of the next part.
size_t AutoRows::AddPictures(const std::vector<AutoPart*>& parts, size_t first, float width) {
  const Theme& theme = Theme::Current();
  const auto isAt = [&](size_t i, AutoKind kind) {
    return i < parts.size() && parts[i]->Kind() == kind;
  };
  size_t end = first;
  while (isAt(end, AutoKind::Picture))
    ++end;
  const float size = std::min(theme.PictureSize, width);
  if (end == first + 1 && isAt(end, AutoKind::Text) && !IsNarrow()) {
    const float start = size + theme.Gap;
    Row row{.Kind = AutoKind::Picture, .Cells = {{parts[first], 0, size}}};
    for (; isAt(end, AutoKind::Text) && row.Cells.size() < 3; ++end)
      row.Cells.push_back({parts[end], start, width - start, row.Cells.size() == 2});
    _rows.push_back(std::move(row));
    return end;
  }
  const auto fitting = static_cast<size_t>((width + theme.Gap) / (size + theme.Gap));
  const size_t perRow = std::max(fitting, size_t{1});
  for (size_t i = first; i < end;) {
    const size_t count = std::min(perRow, end - i);
    const float used = static_cast<float>(count) * (size + theme.Gap) - theme.Gap;
    Row row{.Kind = AutoKind::Picture, .IsCentered = true};
    for (size_t k = 0; k < count; ++k, ++i) {
      row.Cells.push_back(
          {parts[i], (width - used) / 2 + static_cast<float>(k) * (size + theme.Gap), size});
    }
    _rows.push_back(std::move(row));
  }
  return end;
}

// Adds a row of parts that keep their sizes, as many as fit. Returns the index of the next part.
size_t AutoRows::AddDrawn(const std::vector<AutoPart*>& parts, size_t first, float width) {
  const float gap = Theme::Current().Gap;
  Row row{.Kind = AutoKind::Drawn};
  float used = 0;
  size_t i = first;
  for (; i < parts.size() && parts[i]->KeepsSize(); ++i) {
    const float size = parts[i]->Rectangle().Width();
    if (i > first && used + size > width) break;
    row.Cells.push_back({parts[i], used, size});
    used += size + gap;
  }
  for (Cell& cell : row.Cells)
    cell.Start += (width - used + gap) / 2;
  _rows.push_back(std::move(row));
  return i;
}

void AutoRows::AddMiddle(const std::vector<AutoPart*>& parts, float width) {
  for (size_t i = 0; i < parts.size();) {
    if (parts[i]->SharesPlace()) {
      if (_rows.empty() || !_rows.back().IsShared) _rows.push_back({.IsShared = true});
      _rows.back().Cells.push_back({parts[i++], 0, width});
    } else if (parts[i]->KeepsSize()) {
      i = AddDrawn(parts, i, width);
    } else if (parts[i]->Kind() == AutoKind::Tab) {
      const size_t first = i;
      while (i < parts.size() && parts[i]->Kind() == AutoKind::Tab)
        ++i;
      AddButtons(std::span(parts).subspan(first, i - first), width, Band::Middle);
    } else if (parts[i]->Kind() == AutoKind::Picture) {
      i = AddPictures(parts, i, width);
    } else if (FitsHalf(*parts[i], width)) {
      AddHalf(*parts[i++], width);
    } else {
      AddWhole(*parts[i++], width);
    }
  }
}

void AutoRows::AddButtons(std::span<AutoPart* const> parts, float width, Band band) {
  const float gap = Theme::Current().Gap;
  const size_t most = IsNarrow() ? 1 : kButtonsInRow;
  const size_t rowCount = (parts.size() + most - 1) / most;
  for (size_t i = 0, row = 0; row < rowCount; ++row) {
    const size_t count = (parts.size() - i) / (rowCount - row);
    const float size = (width + gap) / static_cast<float>(count) - gap;
    Row made{.Band = band, .Kind = AutoKind::Button};
    for (size_t k = 0; k < count; ++k, ++i)
      made.Cells.push_back({parts[i], static_cast<float>(k) * (size + gap), size});
    _rows.push_back(std::move(made));
  }
}

// Puts the button that leaves the screen before the other buttons of the last row.
void AutoRows::AddWayOut(AutoPart& part, float width) {
  const Theme& theme = Theme::Current();
  if (_rows.empty() || _rows.back().Band != Band::Foot) {
    _rows.push_back({.Band = Band::Foot, .Kind = AutoKind::Button});
  }
  const float size = theme.ButtonHeight;
  const float start = size + theme.Gap;
  const float scale = (width - start) / width;
  std::vector<Cell>& cells = _rows.back().Cells;
  for (Cell& cell : cells) {
    cell.Start = start + cell.Start * scale;
    cell.Width *= scale;
  }
  cells.insert(cells.begin(), {&part, 0, size});
}

// Adds rooms (empty areas that code fills later) side by side. If there is nothing else, each of
// them covers the whole area.
void AutoRows::AddRooms(const std::vector<AutoPart*>& rooms, float width) {
  const float gap = Theme::Current().Gap;
  const float size = _isBare ? width : (width + gap) / static_cast<float>(rooms.size());
  Row row{.Band = Band::Rest, .IsShared = _isBare};
  for (size_t i = 0; i < rooms.size(); ++i) {
    const float start = _isBare ? 0 : size * static_cast<float>(i);
    row.Cells.push_back({rooms[i], start, _isBare ? width : std::max(size - gap, size / 2)});
  }
  _rows.push_back(std::move(row));
}

// Texts in a narrow card are centred and have only one line.
void AutoRows::SetText(Label& label) const {
  label.SetAlignment(IsNarrow() ? Alignment::MiddleCenter : Alignment::UpperLeft);
  label.SetWraps(!IsNarrow());
}

// Gives parts the full width if they are alone in their row.
void AutoRows::WidenLoneHalves(float width) {
  for (Row& row : _rows) {
    const bool isLoneHalf = row.Band == Band::Middle && row.Cells.size() == 1 &&
                            row.Kind != AutoKind::Picture && row.Kind != AutoKind::Drawn;
    if (isLoneHalf) row.Cells[0].Width = width;
  }
}

void AutoRows::MakeRows(float width) {
  std::vector<AutoPart*> middle;
  std::vector<AutoPart*> buttons;
  std::vector<AutoPart*> rooms;
  const bool hasHead = HasHead();
  AutoPart* wayOut = nullptr;
  if (hasHead) _rows.push_back({.Band = Band::Head});
  for (AutoPart* const part : _parts) {
    const bool isButton = part->Kind() == AutoKind::Button && !part->KeepsSize();
    if (hasHead && isButton && IsWayOut(part->Name()) && !wayOut) {
      wayOut = part;
    } else if (isButton) {
      buttons.push_back(part);
    } else if (part->Kind() == AutoKind::Room && !part->KeepsSize()) {
      rooms.push_back(part);
    } else {
      middle.push_back(part);
    }
  }
  AddMiddle(middle, width);
  WidenLoneHalves(width);
  if (!rooms.empty()) AddRooms(rooms, width);
  AddButtons(buttons, width, Band::Foot);
  if (wayOut) AddWayOut(*wayOut, width);
}

void AutoRows::SetLayoutHorizontal() {
  const float edge = Edge();
  for (AutoPart* const part : _parts)
    part->ShowName(ShowsNameAbove(part->Kind()) && !IsNarrow());
  _rows.clear();
  MakeRows(Rectangle().Width() - 2 * edge);
  for (const Row& row : _rows) {
    for (const Cell& cell : row.Cells) {
      cell.Part->Place(Axis::Horizontal, edge + cell.Start, cell.Width);
      const bool isText = cell.Part->Kind() == AutoKind::Text && cell.Part->IsInRows();
      if (isText) SetText(*cell.Part->Object().Get<Label>());
    }
  }
}

void AutoRows::CalculateLayoutInputVertical() {
  const Theme& theme = Theme::Current();
  const bool isScreen = IsScreen();
  float total = 2 * Edge();
  float flexible = 0;
  for (Row& row : _rows) {
    row.Height = row.Band == Band::Head ? HeadHeight() : 0;
    row.Flexible = 0;
    float bottom = 0;
    for (Cell& cell : row.Cells) {
      cell.Height = HeightOf(*cell.Part, isScreen);
      bottom = (cell.IsUnderLast ? bottom : 0) + cell.Height;
      row.Height = std::max(row.Height, bottom);
      row.Flexible = std::max(row.Flexible, FlexibilityOf(*cell.Part));
    }
    total += row.Height + (&row == &_rows.front() ? 0 : theme.Gap);
    flexible += row.Flexible;
  }
  SetLayoutInput(Axis::Vertical, total * theme.SmallestScale, total, flexible >= 1 ? 1 : 0);
}

// If a row is lower than planned, its pictures shrink but stay square, and the texts beside them
// use the width that becomes free.
void AutoRows::PutRow(const Row& row, float top, float height) const {
  const float scale = row.Height > 0 && height < row.Height ? height / row.Height : 1;
  float bottom = 0;
  float gained = 0;
  for (const Cell& cell : row.Cells) {
    const bool isWhole =
        row.IsShared || (row.Flexible > 0 && cell.Height == row.Height && !cell.IsUnderLast);
    const float room = isWhole ? height : cell.Height * scale;
    const float start = cell.IsUnderLast ? bottom : 0;
    const float name = NameHeight(*cell.Part) * scale;
    cell.Part->Place(Axis::Vertical, top + start + name, room - name);
    bottom = start + room;
    if (cell.Part->Kind() == AutoKind::Picture && !cell.Part->KeepsSize()) {
      const float size = std::min(cell.Width, room);
      gained = row.IsCentered ? 0 : cell.Width - size;
      const float shift = row.IsCentered ? (cell.Width - size) / 2 : 0;
      cell.Part->Place(Axis::Horizontal, Edge() + cell.Start + shift, size);
    } else if (row.Kind == AutoKind::Picture) {
      cell.Part->Place(Axis::Horizontal, Edge() + cell.Start - gained, cell.Width + gained);
    }
  }
}

// If there is too little height, everything shrinks by the same factor, except the edges and the
// header.
void AutoRows::SetLayoutVertical() {
  if (_rows.empty()) return;
  const float gap = Theme::Current().Gap;
  const float height = Rectangle().Height();
  const float fixed = 2 * Edge() + (_rows.front().Band == Band::Head ? _rows.front().Height : 0);
  const float wanted = PreferredHeight() - fixed;
  const float scale = std::clamp((height - fixed) / std::max(wanted, 1.0F), 0.0F, 1.0F);
  const float free = std::max(height - PreferredHeight(), 0.0F);
  float flexible = 0;
  float foot = 0;
  for (const Row& row : _rows) {
    flexible += row.Flexible;
    if (row.Band == Band::Foot) foot += (row.Height + gap) * scale;
  }
  float top = Edge();
  bool isAtFoot = false;
  for (const Row& row : _rows) {
    if (row.Band == Band::Foot && !std::exchange(isAtFoot, true)) {
      top = std::max(top, height - Edge() - foot + gap * scale);
    }
    const float share = flexible > 0 ? free * row.Flexible / flexible : 0;
    const float room = row.Band == Band::Head ? row.Height : row.Height * scale + share;
    PutRow(row, top, room);
    top += room + gap * scale;
  }
}

}  // namespace Platform
