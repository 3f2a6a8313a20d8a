/*
 * Supplies the translated texts of an item template, decides whether the item can be used, and
 * finds templates by id with a shared empty template as the fallback.
 */
#include "model/items/item_template.h"

#include "base/format.h"
#include "model/records/missing_rows.h"
#include "model/texts/localization.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<ItemsTemplatesCache> registered;

}  // namespace

std::string ItemTemplate::Name() const {
  return TranslatedText(Root(), Data().TranslatedName(), Data().Name());
}

std::string ItemTemplate::Description() const {
  return TranslatedText(Root(), Data().TranslatedDescription(), Data().Description());
}

bool ItemTemplate::CanBeUsed() const {
  const Tables::ItemType type = Data().Type();
  return type == Tables::ItemType::HeroShards || type == Tables::ItemType::IdleGold ||
         type == Tables::ItemType::IdleElixir;
}

// A found template is returned at once. Id 0 falls back without a warning.
std::shared_ptr<ItemTemplate> ItemsTemplatesCache::GetOrDefault(uint16_t templateId,
                                                                bool logWhenNotFound) {
  if (auto found = Find(templateId)) return found;
  // The order of the checks matters: IsFirstMiss comes last, so a silent lookup doesn't use up the
  // one warning for an id.
  if (templateId != 0 && logWhenNotFound &&
      MissingRows::Of(_dataRoot).IsFirstMiss<ItemTemplate>(templateId)) {
    GLog::Warning("Could not find item template",
                  {Base::Format("Item template ID: {0}", templateId)});
  }
  return MissingRows::Of(_dataRoot).Get<ItemTemplate>();
}

}  // namespace Brannick::Model
