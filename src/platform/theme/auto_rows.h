#pragma once

#include "platform/theme/auto_part.h"
#include "platform/ui/layout_group.h"

namespace Platform {

class Label;

// Whether a button of that name leads out of a screen.
bool IsWayOut(std::string_view name);

// Places objects without a position in rows from the top, in the order of the tree. Pictures are
// placed beside texts; buttons, switches and states (words or numbers) have their own rows. Buttons
// are at the bottom, first the one that leaves the screen. Lists and empty areas that code fills
// later share the height that is left.
class AutoRows : public LayoutGroup {
 public:
  // Whether the object needs a frame because it has many parts or can be pressed.
  bool IsFramed() const { return _isFramed; }

  void CalculateLayoutInputHorizontal() override;
  void CalculateLayoutInputVertical() override;
  void SetLayoutHorizontal() override;
  void SetLayoutVertical() override;

 private:
  enum class Band : uint8_t { Head, Middle, Rest, Foot };
  struct Cell {
    AutoPart* Part = nullptr;
    float Start = 0;
    float Width = 0;
    bool IsUnderLast = false;  // below the previous cell, in the same column
    float Height = 0;
  };
  struct Row {
    AutoRows::Band Band = Band::Middle;
    AutoKind Kind = AutoKind::Room;
    std::vector<Cell> Cells = {};
    bool IsCentered = false;
    bool IsShared = false;  // all cells are in the same position
    float Height = 0;
    float Flexible = 0;
  };

  bool IsScreen() const;
  bool HasHead() const;
  bool IsNarrow() const;
  float Edge() const;
  void MakeRows(float width);
  void WidenLoneHalves(float width);
  void AddMiddle(const std::vector<AutoPart*>& parts, float width);
  size_t AddPictures(const std::vector<AutoPart*>& parts, size_t first, float width);
  size_t AddDrawn(const std::vector<AutoPart*>& parts, size_t first, float width);
  void AddHalf(AutoPart& part, float width);
  void AddWhole(AutoPart& part, float width, Band band = Band::Middle);
  void AddWayOut(AutoPart& part, float width);
  float HeadHeight() const;
  void AddButtons(std::span<AutoPart* const> parts, float width, Band band);
  static bool HoldsList(const AutoRows& rows);
  bool FitsHalf(const AutoPart& part, float width) const;
  void AddRooms(const std::vector<AutoPart*>& rooms, float width);
  void SetText(Label& label) const;
  void PutRow(const Row& row, float top, float height) const;

  bool _isFramed = false;
  bool _isBare = false;  // there are only empty areas that code fills later

  // Computed anew for each layout.
  std::vector<AutoPart*> _parts;
  std::vector<Row> _rows;
};

}  // namespace Platform
