#include "ui/toolkit/lists/template_spawner.h"

#include <gmock/gmock.h>

#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;

// Stores its position as "row/column of columns: index".
class SpawnedCard : public TemplateSpawnerConfigurableItem {
 public:
  void OnItemSpawned(const OnSpawnedMessageParams& place) override {
    Place = std::to_string(place.Row) + "/" + std::to_string(place.Column) + " of " +
            std::to_string(place.ColumnsInRowCount) + ": " + std::to_string(place.ItemIndex);
    if (const auto name = place.CustomParameter.As<std::string>()) Place += " " + *name;
  }
  std::string Place;
};
const Platform::Registered<SpawnedCard> registered;

class TemplateSpawnerTest : public testing::Test {
 protected:
  std::vector<std::string> Places(int row) const {
    std::vector<std::string> places;
    for (const auto& child : _list.Child(row + 1).Children()) {
      if (child->IsActive()) places.push_back(child->Get<SpawnedCard>()->Place);
    }
    return places;
  }

  Platform::Runtime _runtime;
  Platform::GameObject& _list = Platform::ReadObject(R"(
    object "List" {
      TemplateSpawner {}
      TemplateSpawnerHelper { _config: { Template: "./Card" RowsTransforms: ["./Upper" "./Lower"] } }
      object "Card" { SpawnedCard {} }
      object "Upper" {}
      object "Lower" {}
    })",
                                                     "test");
  TemplateSpawnerHelper& _helper = *_list.Get<TemplateSpawnerHelper>();
};

TEST_F(TemplateSpawnerTest, TellsEachCopyItsPosition) {
  _helper.Config().GetElementsPerRowAction = [](int row) { return row == 0 ? 2 : 1; };
  _helper.Config().GetMessageParameterPerItemAction = [](int index) {
    return Item(std::make_shared<std::string>(1, static_cast<char>('a' + index)));
  };
  _helper.Spawn();
  EXPECT_THAT(Places(0), ElementsAre("0/0 of 2: 0 a", "0/1 of 2: 1 b"));
  EXPECT_THAT(Places(1), ElementsAre("1/0 of 1: 2 c"));
  EXPECT_FALSE(_list.FindChild("Card")->IsActive());
}

TEST_F(TemplateSpawnerTest, CopiesOfTheLastSpawnAreReused) {
  _helper.Spawn(1);
  const auto first = _helper.Spawner().SpawnedObjects()[0][0];
  _helper.Spawn(3);
  EXPECT_EQ(_helper.Spawner().SpawnedObjects()[0][0], first);
  EXPECT_THAT(Places(0), ElementsAre("0/0 of 3: 0", "0/1 of 3: 1", "0/2 of 3: 2"));
  EXPECT_THAT(Places(1), ElementsAre("1/0 of 3: 3", "1/1 of 3: 4", "1/2 of 3: 5"));
  _helper.Clear();
  EXPECT_THAT(Places(0), ElementsAre());
  _helper.Spawn(1);
  EXPECT_THAT(Places(1), ElementsAre("1/0 of 1: 1"));
}

}  // namespace
}  // namespace Brannick::Ui
