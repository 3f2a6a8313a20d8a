/*
 * Answers lookups by key with a linear search through lists that are filled through Describe. The
 * lookups differ in which duplicate wins and in what a miss gives: empty sounds, false, a null
 * picture or a default picture. Nothing is cached, so a changed list counts from the next call on.
 */
#include "ui/toolkit/configs/lookup_configs.h"

#include <algorithm>
#include <ranges>

#include "platform/effects/texture.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<CollectCurrencyConfig, ItemsClientConfig, LocationImagesConfig,
                           PortalExpeditionsCardsConfig>
    registered;

}  // namespace

const CollectCurrencySoundsConfig& CollectCurrencyConfig::SoundsOf(
    CollectCurrencySoundType type) const {
  // Static, so that the reference returned for a missing type stays valid after the call. Its
  // three names are empty strings.
  static const CollectCurrencySoundsConfig silence;
  // The search runs from the back, so of two GoldHome entries the later one is found. The end of
  // the reversed view is the vector's rend(), which the next line compares with.
  const auto found = std::ranges::find(std::views::reverse(_sounds), type, &Config::CurrencyType);
  return found == _sounds.rend() ? silence : found->Sounds;
}

const std::string& CollectCurrencyConfig::GetCollectClickSound(
    CollectCurrencySoundType type) const {
  return SoundsOf(type).CollectClick;
}
const std::string& CollectCurrencyConfig::GetCollectLoopSound(CollectCurrencySoundType type) const {
  return SoundsOf(type).CollectLoop;
}
const std::string& CollectCurrencyConfig::GetCollectEndSound(CollectCurrencySoundType type) const {
  return SoundsOf(type).CollectEnd;
}

void CollectCurrencySoundsConfig::Describe(Platform::Fields& fields) {
  fields(FIELDS(CollectClick, CollectLoop, CollectEnd));
}

void CollectCurrencyConfig::Config::Describe(Platform::Fields& fields) {
  fields(FIELDS(CurrencyType, Sounds));
}

void CollectCurrencyConfig::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_sounds));
}

bool ItemsClientConfig::DoesCategoryContainItem(InventoryItemCategory category,
                                                Tables::ItemType type) const {
  const auto found = std::ranges::find(_categories, category, &CategoryTypes::Category);
  // Without an entry there is no mode to apply, so the category contains no item at all.
  if (found == _categories.end()) return false;
  const bool isListed = std::ranges::find(found->Types, type) != found->Types.end();
  // The comparison turns the answer round for the excluding mode. A listed type gives true == true
  // in the including mode, so it belongs, but true == false in the excluding mode, so it doesn't.
  // An unlisted type in the excluding mode gives false == false and belongs.
  return isListed == (found->CategoryMode == CategoryTypes::CategoryModes::IncludesOnlyListedTypes);
}

void ItemsClientConfig::CategoryTypes::Describe(Platform::Fields& fields) {
  fields(FIELDS(Category, CategoryMode, Types));
}

void ItemsClientConfig::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_categories));
}

LocationImagesConfig::Picture LocationImagesConfig::GetImageForId(uint16_t id) const {
  const auto found = std::ranges::find(_entries, id, &LocationImage::Id);
  // Null can mean that the id has no entry or that its entry has no picture.
  return found == _entries.end() ? nullptr : found->Image;
}

void LocationImagesConfig::LocationImage::Describe(Platform::Fields& fields) {
  fields(FIELDS(Id, Image));
}

void LocationImagesConfig::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_entries));
}

const PortalExpeditionsCardsConfig::Picture&
PortalExpeditionsCardsConfig::GetExpeditionCardBackground(int32_t id) const {
  const auto found = std::ranges::find(_expeditionImages, id, &ExpeditionImage::_id);
  // An entry with a null picture counts as a miss and gives the default. Since the search stops at
  // the first entry with the id, a later duplicate that has a picture isn't tried.
  return found != _expeditionImages.end() && found->_image ? found->_image
                                                           : _defaultExpeditionImage;
}

void PortalExpeditionsCardsConfig::ExpeditionImage::Describe(Platform::Fields& fields) {
  fields(FIELDS(_id, _image));
}

void PortalExpeditionsCardsConfig::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_defaultExpeditionImage, _expeditionImages));
}

}  // namespace Brannick::Ui
