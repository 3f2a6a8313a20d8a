/*
 * Declares configs that map a key to sounds, inventory rules or pictures, together with the enums
 * that serve as keys. Each config keeps its entries in a vector of small structs, and both the
 * config and its entry struct have a Describe method that lists their fields. The getters are
 * const and only read those vectors.
 */
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "app/contract/extended_behaviour.h"
#include "base/enum_names.h"
#include "data/tables/static/items.h"

namespace Platform {
class Sprite;
}

// Configs that scenes fill with values for certain keys. If a key has several entries, the first
// one counts, unless the class says otherwise. A key without an entry has no value.
namespace Brannick::Ui {

// The key of CollectCurrencyConfig. The values count up from 0, so a new one in the middle would
// renumber those after it.
enum class CollectCurrencySoundType : int32_t {
  None,
  GoldHome,
  GoldBuilding,
  ElixirHome,
  ElixirBuilding
};
// The argument has no name because only its type matters: it selects the overload for this enum. A
// new enumerator needs a line here too, as the compiler doesn't demand one.
constexpr auto EnumNames(CollectCurrencySoundType) {
  using enum CollectCurrencySoundType;
  return std::to_array<Base::EnumEntry>({{None, "None"},
                                         {GoldHome, "GoldHome"},
                                         {GoldBuilding, "GoldBuilding"},
                                         {ElixirHome, "ElixirHome"},
                                         {ElixirBuilding, "ElixirBuilding"}});
}

struct CollectCurrencySoundsConfig {
  std::string CollectClick;
  std::string CollectLoop;
  std::string CollectEnd;

  void Describe(Platform::Fields& fields);
};

// The sounds of collecting each currency. If a type has several entries, the last one counts.
class CollectCurrencyConfig : public ExtendedBehaviour {
 public:
  struct Config {
    // An entry that leaves this out is found under None.
    CollectCurrencySoundType CurrencyType = CollectCurrencySoundType::None;
    CollectCurrencySoundsConfig Sounds;

    void Describe(Platform::Fields& fields);
  };

  const std::string& GetCollectClickSound(CollectCurrencySoundType type) const;
  const std::string& GetCollectLoopSound(CollectCurrencySoundType type) const;
  const std::string& GetCollectEndSound(CollectCurrencySoundType type) const;

  void Describe(Platform::Fields& fields) override;

 private:
  // The three getters share this lookup, so they agree on which entry wins. The result refers to
  // an element of _sounds or to a static empty set, so it shouldn't be kept across a change of the
  // list.
  const CollectCurrencySoundsConfig& SoundsOf(CollectCurrencySoundType type) const;

  std::vector<Config> _sounds;
};

enum class InventoryItemCategory : int32_t {
  General,
  AscensionMaterials,
  CraftMaterials,
  BattleItems,
  // Gets no special treatment in the lookup: without an entry of its own, it contains nothing.
  Unknown
};
constexpr auto EnumNames(InventoryItemCategory) {
  using enum InventoryItemCategory;
  return std::to_array<Base::EnumEntry>({{General, "General"},
                                         {AscensionMaterials, "AscensionMaterials"},
                                         {CraftMaterials, "CraftMaterials"},
                                         {BattleItems, "BattleItems"},
                                         {Unknown, "Unknown"}});
}

// Decides which items each tab of the inventory shows.
class ItemsClientConfig : public ExtendedBehaviour {
 public:
  struct CategoryTypes {
    // Types is a list of what to allow in the first mode and of what to leave out in the second.
    // With an empty list, the first mode therefore contains nothing and the second contains
    // everything.
    enum class CategoryModes : int32_t { IncludesOnlyListedTypes, IncludesAllTypesExceptForListed };
    // A friend defined inside the class is still found by a call with a CategoryModes argument,
    // because the enclosing class is searched for it.
    friend constexpr auto EnumNames(CategoryModes) {
      using enum CategoryModes;
      return std::to_array<Base::EnumEntry>(
          {{IncludesOnlyListedTypes, "IncludesOnlyListedTypes"},
           {IncludesAllTypesExceptForListed, "IncludesAllTypesExceptForListed"}});
    }

    InventoryItemCategory Category = InventoryItemCategory::General;
    CategoryModes CategoryMode = CategoryModes::IncludesOnlyListedTypes;
    std::vector<Tables::ItemType> Types;

    void Describe(Platform::Fields& fields);
  };

  bool DoesCategoryContainItem(InventoryItemCategory category, Tables::ItemType type) const;

  void Describe(Platform::Fields& fields) override;

 private:
  // Entries for the same category aren't merged. If one lists two types and a second lists a
  // third, only the first entry's two types count.
  std::vector<CategoryTypes> _categories;
};

// The keys have 16 bits. A wider number is cut down before the search, so 65537 would look up
// entry 1.
class LocationImagesConfig : public ExtendedBehaviour {
 public:
  using Picture = std::shared_ptr<Platform::Sprite>;
  struct LocationImage {
    uint16_t Id = 0;
    Picture Image;

    void Describe(Platform::Fields& fields);
  };

  // Returns its own shared pointer, so the caller's picture stays alive even if the entry is
  // replaced.
  Picture GetImageForId(uint16_t id) const;

  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<LocationImage> _entries;
};

class PortalExpeditionsCardsConfig : public ExtendedBehaviour {
 public:
  using Picture = std::shared_ptr<Platform::Sprite>;
  struct ExpeditionImage {
    // An entry that leaves this out answers for expedition 0.
    int32_t _id = 0;
    Picture _image;

    void Describe(Platform::Fields& fields);
  };

  // Returns the default picture if the expedition has none.
  const Picture& GetExpeditionCardBackground(int32_t id) const;

  void Describe(Platform::Fields& fields) override;

 private:
  // Handed out by reference for a missing picture, and null itself if it was never filled, so
  // callers can still get null.
  Picture _defaultExpeditionImage;
  std::vector<ExpeditionImage> _expeditionImages;
};

}  // namespace Brannick::Ui
