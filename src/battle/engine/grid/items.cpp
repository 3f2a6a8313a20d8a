#include "battle/engine/grid/items.h"

#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/debug.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

namespace {

using ElementColorExtensions::AllColors;
using ElementColorExtensions::ColorToStringId;

constexpr ItemTags kReactsToMatches =
    TagsOf(ItemTag::IMatchColor, ItemTag::IMatchReactionOneTimePerItem);

template <typename Item, typename... Parameters>
constexpr ItemConstructor kConstructor[] = {ConstructorOf<Item, Parameters...>()};

std::string WithState(std::string_view code, const ItemBaseWithStatesBase& item) {
  return std::string(code) + std::to_string(item.CurrentState());
}

void LogNotSupported(std::string_view action, const IItem& item) {
  Debug::Log("NotImplementedException " + std::string(action) + " " + item.Class().FullName());
}

}  // namespace

constexpr ItemClass ColorItem::kClass{
    "ColorItem", ItemBase::kClass,
    TagsOf(kTag, ItemTag::IMovable, ItemTag::IBombReaction, ItemTag::IColorBombReaction),
    kConstructor<ColorItem, ElementColor>};
constexpr ItemClass Caster1X1::kClass{"Caster1X1", ItemBase::kClass,
                                      TagsOf(kTag, ItemTag::IBombReaction) | kReactsToMatches,
                                      kConstructor<Caster1X1>};
constexpr ItemClass EventKey::kClass{"EventKey", ItemBase::kClass,
                                     TagsOf(kTag, ItemTag::IMovable, ItemTag::IBombReaction),
                                     kConstructor<EventKey>};
constexpr ItemClass Garbage::kClass{
    "Garbage", ItemBase::kClass,
    TagsOf(kTag, ItemTag::IMovable, ItemTag::IBombReaction) | kReactsToMatches,
    kConstructor<Garbage>};
constexpr ItemClass Key::kClass{
    "Key", ItemBase::kClass, TagsOf(kTag, ItemTag::IMovable) | kReactsToMatches, kConstructor<Key>};
constexpr ItemClass NonDestroyableWall::kClass{"NonDestroyableWall", ItemBase::kClass,
                                               TagsOf(kTag, ItemTag::IBlockProjectile),
                                               kConstructor<NonDestroyableWall>};
constexpr ItemClass Poison::kClass{"Poison", ItemBase::kClass,
                                   TagsOf(kTag, ItemTag::IBombReaction) | kReactsToMatches,
                                   kConstructor<Poison>};
constexpr ItemClass RandomItem::kClass{"RandomItem", ItemBase::kClass, TagsOf(kTag),
                                       kConstructor<RandomItem>};
constexpr ItemClass MovableMob1X1::kClass{
    "MovableMob1X1", ItemBase::kClass,
    TagsOf(kTag, ItemTag::IMovable, ItemTag::IDoActionWhenReachGridBorder),
    kConstructor<MovableMob1X1>};
constexpr ItemClass MovableMob2X2::kClass{
    "MovableMob2X2",
    ItemBase::kClass,
    TagsOf(kTag, ItemTag::IMovable, ItemTag::IDoActionWhenReachGridBorder),
    kConstructor<MovableMob2X2>,
    GridLayers::Items,
    {2, 2}};
constexpr ItemClass Caster2X2::kClass{"Caster2X2",
                                      ItemBaseWithStatesBase::kClass,
                                      TagsOf(kTag, ItemTag::IBombReaction),
                                      kConstructor<Caster2X2>,
                                      GridLayers::Items,
                                      {2, 2},
                                      3};
constexpr ItemClass Chains::kClass{"Chains",
                                   ItemBaseWithStatesBase::kClass,
                                   TagsOf(kTag, ItemTag::IBombReaction, ItemTag::IBlockClick,
                                          ItemTag::IBlockMovable, ItemTag::IUnblockOnMatch),
                                   kConstructor<Chains, std::int32_t>,
                                   GridLayers::Overlays,
                                   {1, 1},
                                   2};
constexpr ItemClass Cloud::kClass{
    "Cloud",
    ItemBaseWithStatesBase::kClass,
    TagsOf(kTag, ItemTag::IBlockClick, ItemTag::IBombReaction) | kReactsToMatches,
    kConstructor<Cloud, std::int32_t>,
    GridLayers::Overlays,
    {1, 1},
    2};
constexpr ItemClass Ice::kClass{
    "Ice",
    ItemBaseWithStatesBase::kClass,
    TagsOf(kTag, ItemTag::IBlockClick, ItemTag::IBombReaction, ItemTag::IMovableWithOtherObject) |
        kReactsToMatches,
    kConstructor<Ice, std::int32_t>,
    GridLayers::Overlays,
    {1, 1},
    3};
constexpr ItemClass Shield::kClass{"Shield",
                                   ItemBaseWithStatesBase::kClass,
                                   TagsOf(kTag, ItemTag::IBombReaction) | kReactsToMatches,
                                   kConstructor<Shield, std::int32_t>,
                                   GridLayers::Items,
                                   {1, 1},
                                   3};
constexpr ItemClass Wall::kClass{"Wall",
                                 Shield::kClass,
                                 TagsOf(kTag),
                                 kConstructor<Wall, std::int32_t>,
                                 GridLayers::Items,
                                 {1, 1},
                                 1};

constexpr ItemConstructor kIronShieldConstructors[] = {ConstructorOf<IronShield>(),
                                                       ConstructorOf<IronShield, ElementColor>()};
constexpr ItemClass IronShield::kClass{
    "IronShield",
    ItemBaseWithStatesBase::kClass,
    TagsOf(kTag, ItemTag::IBombReaction, ItemTag::IColorBombReaction, ItemTag::IBlockProjectile) |
        kReactsToMatches,
    kIronShieldConstructors,
    GridLayers::Items,
    {1, 1},
    2};

std::string ColorItem::GetItemStateAsString() const {
  return "CI" + std::string(ColorToStringId(_color));
}

std::string ColorItem::ToString() const {
  return ItemBase::ToString() + " Color:" + Base::EnumText(_color);
}

std::string Caster1X1::GetItemStateAsString() const {
  return "CA1";
}

bool Caster1X1::Destroy(bool addCommand, CommandList* commands) {
  LogNotSupported("DoAction", *this);
  if (addCommand) RecordDestroy(commands);
  return false;
}

std::span<const ElementColor> Caster1X1::GetMatchReactionColors() const {
  return AllColors;
}

std::string EventKey::GetItemStateAsString() const {
  return "EK";
}

std::string Garbage::GetItemStateAsString() const {
  return "G";
}

std::span<const ElementColor> Garbage::GetMatchReactionColors() const {
  return AllColors;
}

std::string Key::GetItemStateAsString() const {
  return "K";
}

std::span<const ElementColor> Key::GetMatchReactionColors() const {
  return AllColors;
}

std::string NonDestroyableWall::GetItemStateAsString() const {
  return "NW";
}

std::string Poison::GetItemStateAsString() const {
  return "P";
}

std::span<const ElementColor> Poison::GetMatchReactionColors() const {
  return AllColors;
}

std::string RandomItem::GetItemStateAsString() const {
  return "RI";
}

void MovableMob::DoActionWhenReachGridBorder(CommandList& commands) {
  if (Slots().empty()) return;
  _executed = true;
  Slots().front()->Grid().CommandsGatherer().Record<CommandActionWhenReachGridBorder>(this);
  LogNotSupported("DoActionWhenReachGridBorder", *this);
  Destroy(true, &commands);
}

std::string MovableMob1X1::GetItemStateAsString() const {
  return "MM1";
}

std::string MovableMob2X2::GetItemStateAsString() const {
  return "MM2";
}

std::string Caster2X2::GetItemStateAsString() const {
  return "CA2";
}

void Caster2X2::UpdateState() {
  ItemBaseWithStatesBase::UpdateState();
  if (CurrentState() == 0) LogNotSupported("DoAction", *this);
}

std::string Chains::GetItemStateAsString() const {
  return WithState("CH", *this);
}

std::string Cloud::GetItemStateAsString() const {
  return WithState("C", *this);
}

std::span<const ElementColor> Cloud::GetMatchReactionColors() const {
  return AllColors;
}

std::string Ice::GetItemStateAsString() const {
  return WithState("I", *this);
}

std::span<const ElementColor> Ice::GetMatchReactionColors() const {
  return AllColors;
}

std::string Shield::GetItemStateAsString() const {
  return WithState("S", *this);
}

std::span<const ElementColor> Shield::GetMatchReactionColors() const {
  return AllColors;
}

std::string Wall::GetItemStateAsString() const {
  return WithState("W", *this);
}

std::string IronShield::GetItemStateAsString() const {
  return HasGem() ? "SY" + std::string(ColorToStringId(_gemColor)) : "SN";
}

std::span<const ElementColor> IronShield::GetMatchReactionColors() const {
  return {&_gemColor, HasGem() ? 1u : 0u};
}

std::span<const ElementColor> IronShield::GetBombReactionColors() const {
  return GetMatchReactionColors();
}

ConstructorData IronShield::GetConstructorData() const {
  return HasGem() ? ConstructorData{_gemColor} : ConstructorData{};
}

}  // namespace Brannick::Core::Battle
