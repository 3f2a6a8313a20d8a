#pragma once

#include <memory>
#include <ranges>
#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/button.h"
#include "platform/ui/readable.h"
#include "ui/toolkit/lists/loop_grid.h"

namespace Platform {
class Label;
}  // namespace Platform

namespace Brannick::Ui {

// Shows the items of any range as rows. The given function fills each row:
//
//   _letters->Show(letters, [this](Row& row, const Letter& letter) {
//     row.Title(TitleOf(letter)).OnTap([this, letter] { Open(LetterConfig{letter}); });
//   });
//
// Only visible rows exist, so scrolling reuses a row for another item. To show rows of its own
// class MyRow, a screen registers `ListOf<MyRow>` and has a `Handle<ListOf<MyRow>>`. The look of
// the rows is defined in `templates/Parts/MyRow.tree`.
template <class RowClass>
class ListOf : public ExtendedBehaviour {
 public:
  template <std::ranges::input_range Things, class Fill>
  void Show(Things&& things, Fill fill) {
    using Thing = std::ranges::range_value_t<Things>;
    const auto kept = std::make_shared<std::vector<Thing>>();
    for (auto&& thing : things)
      kept->push_back(thing);
    _fill = [kept, fill = std::move(fill)](RowClass& row, size_t index) {
      fill(row, (*kept)[index]);
    };
    _grid->SetupObjectEvent.SubscribeOnceAsWeak({this, &ListOf::Fill});
    _grid->SpawnElements(static_cast<int>(kept->size()));
  }

  LoopGrid& Grid() const { return *_grid; }

  void Describe(Platform::Fields& fields) override {
    ExtendedBehaviour::Describe(fields);
    fields.SpawnerOf<RowClass>(FIELDS(_grid));
  }

 private:
  void Fill(const SetupObjectEventArgs& args) {
    RowClass* const row = args.SpawnedObject->template Get<RowClass>();
    if (!row || !_fill) return;
    if constexpr (requires { row->Clear(); }) row->Clear();
    _fill(*row, static_cast<size_t>(args.ItemIndex));
  }

  Platform::Handle<LoopGrid> _grid;

  // Set at run time, not by layouts.
  Base::Callback<void(RowClass&, size_t)> _fill;
};

// The row for short lists of texts. It hides the parts that aren't set.
class Row : public SceneObject, public Platform::IReadable {
 public:
  using Action = Base::Callback<void()>;

  Row& Title(std::string text);
  Row& Text(std::string text);
  Row& Value(std::string text);  // large text at the right
  Row& OnTap(Action action);
  Row& Choose(bool isChosen);
  void Clear();

  std::string Reading() const override { return std::string(_isChosen ? kSelected : ""); }
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void Tap();

  Platform::Handle<Platform::Label> _title;
  Platform::Handle<Platform::Label> _text;
  Platform::Handle<Platform::Label> _value;
  Platform::Handle<Platform::Button> _self;
  Platform::Handle<Platform::GameObject> _tick;  // shown while the row is chosen

  // Set at run time, not by layouts.
  Action _onTap;
  bool _isChosen = false;
};

using Rows = ListOf<Row>;

}  // namespace Brannick::Ui
