/*
 * Defines the descriptions of the concrete grid items and the behaviour in which some of them
 * differ from their base class. The tags of a description tell the grid's rules how to treat an
 * item, so most items need no code beyond it. Layer, size and number of states come from the
 * description, too, and its constructors let ItemClass::Create build the item from parameter
 * values.
 */
#include "battle/engine/grid/items.h"

#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/debug.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

namespace {

using ElementColorExtensions::ColorToStringId;

constexpr ItemTags kReactsToMatches =
    TagsOf(ItemTag::IMatchColor, ItemTag::IMatchReactionOneTimePerItem);

// ItemClass stores only a span, so the array needs static storage. Each combination of item and
// parameters gets an array of its own.
template <typename Item, typename... Parameters>
constexpr ItemConstructor kConstructor[] = {ConstructorOf<Item, Parameters...>()};

void LogNotSupported(std::string_view action, const ItemBase& item) {
  Debug::Log("NotImplementedException " + std::string(action) + " " + item.Class().FullName());
}

}  // namespace

// There is no tag for neighbouring matches, so a match beside the tile doesn't hit it.
constexpr ItemClass ColorItem::kClass{
    "ColorItem", "CI", ItemBase::kClass,
    TagsOf(kTag, ItemTag::IMovable, ItemTag::IBombReaction, ItemTag::IColorBombReaction),
    kConstructor<ColorItem, ElementColor>};
constexpr ItemClass Caster1X1::kClass{"Caster1X1", "CA1", ItemBase::kClass,
                                      TagsOf(kTag, ItemTag::IBombReaction) | kReactsToMatches,
                                      kConstructor<Caster1X1>};
// Bombs hit this item, but neighbouring matches don't. For Key it is the other way round.
constexpr ItemClass EventKey::kClass{"EventKey", "EK", ItemBase::kClass,
                                     TagsOf(kTag, ItemTag::IMovable, ItemTag::IBombReaction),
                                     kConstructor<EventKey>};
constexpr ItemClass Garbage::kClass{
    "Garbage", "G", ItemBase::kClass,
    TagsOf(kTag, ItemTag::IMovable, ItemTag::IBombReaction) | kReactsToMatches,
    kConstructor<Garbage>};
constexpr ItemClass Key::kClass{"Key", "K", ItemBase::kClass,
                                TagsOf(kTag, ItemTag::IMovable) | kReactsToMatches,
                                kConstructor<Key>};
// Has no reaction tag and isn't movable, so it stays where it is and stops projectiles.
constexpr ItemClass NonDestroyableWall::kClass{"NonDestroyableWall", "NW", ItemBase::kClass,
                                               TagsOf(kTag, ItemTag::IBlockProjectile),
                                               kConstructor<NonDestroyableWall>};
constexpr ItemClass Poison::kClass{"Poison", "P", ItemBase::kClass,
                                   TagsOf(kTag, ItemTag::IBombReaction) | kReactsToMatches,
                                   kConstructor<Poison>};
// Has no traits at all. It lies on the layer Items, the same one as the tiles that can take its
// place.
constexpr ItemClass RandomItem::kClass{"RandomItem", "RI", ItemBase::kClass, TagsOf(kTag),
                                       kConstructor<RandomItem>};
// Neither bombs nor matches hit the mobs, as the tags for them are missing. They leave the grid
// through their action at its border.
constexpr ItemClass MovableMob1X1::kClass{
    "MovableMob1X1", "MM1", ItemBase::kClass,
    TagsOf(kTag, ItemTag::IMovable, ItemTag::IDoActionWhenReachGridBorder),
    kConstructor<MovableMob1X1>};
constexpr ItemClass MovableMob2X2::kClass{
    "MovableMob2X2",
    "MM2",
    ItemBase::kClass,
    TagsOf(kTag, ItemTag::IMovable, ItemTag::IDoActionWhenReachGridBorder),
    kConstructor<MovableMob2X2>,
    GridLayers::Items,
    {2, 2}};
constexpr ItemClass Caster2X2::kClass{"Caster2X2",
                                      "CA2",
                                      ItemBaseWithStatesBase::kClass,
                                      TagsOf(kTag, ItemTag::IBombReaction),
                                      kConstructor<Caster2X2>,
                                      GridLayers::Items,
                                      {2, 2},
                                      3};
// Chains lack IMatchColor, so a match beside them has no effect. They are hit when the tile under
// them belongs to the matched group, which IUnblockOnMatch allows in spite of IBlockClick.
// IBlockMovable holds that tile in place.
constexpr ItemClass Chains::kClass{"Chains",
                                   "CH",
                                   ItemBaseWithStatesBase::kClass,
                                   TagsOf(kTag, ItemTag::IBombReaction, ItemTag::IBlockClick,
                                          ItemTag::IBlockMovable, ItemTag::IUnblockOnMatch),
                                   kConstructor<Chains, std::int32_t>,
                                   GridLayers::Overlays,
                                   {1, 1},
                                   2};
// A cloud stays in its slot, since it isn't movable. It lacks IBlockMovable, so gravity can still
// move the tile under it.
constexpr ItemClass Cloud::kClass{
    "Cloud",
    "C",
    ItemBaseWithStatesBase::kClass,
    TagsOf(kTag, ItemTag::IBlockClick, ItemTag::IBombReaction) | kReactsToMatches,
    kConstructor<Cloud, std::int32_t>,
    GridLayers::Overlays,
    {1, 1},
    2};
// Ice falls together with the tile it covers. This works for items of the same size, here 1x1.
constexpr ItemClass Ice::kClass{
    "Ice",
    "I",
    ItemBaseWithStatesBase::kClass,
    TagsOf(kTag, ItemTag::IBlockClick, ItemTag::IBombReaction, ItemTag::IMovableWithOtherObject) |
        kReactsToMatches,
    kConstructor<Ice, std::int32_t>,
    GridLayers::Overlays,
    {1, 1},
    3};
constexpr ItemClass Shield::kClass{"Shield",
                                   "S",
                                   ItemBaseWithStatesBase::kClass,
                                   TagsOf(kTag, ItemTag::IBombReaction) | kReactsToMatches,
                                   kConstructor<Shield, std::int32_t>,
                                   GridLayers::Items,
                                   {1, 1},
                                   3};
// Takes over the tags of Shield, so Is<Shield>() is true for a wall as well and it reacts to bombs
// and matches. Layer, size and states aren't inherited and have to be given again. Shield::kClass
// must be defined above, because its tags are read at compile time.
constexpr ItemClass Wall::kClass{
    "Wall", "W", Shield::kClass, TagsOf(kTag), kConstructor<Wall, std::int32_t>, GridLayers::Items,
    {1, 1}, 1};

// The two constructors differ in their number of parameters, which is how FindConstructor tells
// them apart: no value gives a shield without a gem, a colour gives one with a gem.
constexpr ItemConstructor kIronShieldConstructors[] = {ConstructorOf<IronShield>(),
                                                       ConstructorOf<IronShield, ElementColor>()};
constexpr ItemClass IronShield::kClass{
    "IronShield",
    "S",
    ItemBaseWithStatesBase::kClass,
    TagsOf(kTag, ItemTag::IBombReaction, ItemTag::IColorBombReaction, ItemTag::IBlockProjectile) |
        kReactsToMatches,
    kIronShieldConstructors,
    GridLayers::Items,
    {1, 1},
    2};

std::string ColorItem::GetItemStateAsString() const {
  return ItemBase::GetItemStateAsString() + std::string(ColorToStringId(_color));
}

std::string ColorItem::ToString() const {
  return ItemBase::ToString() + " Color:" + Base::EnumText(_color);
}

// A hit doesn't remove this item. It is recorded if requested, the item stays on the grid, and the
// result is false at every hit.
bool Caster1X1::Destroy(bool addCommand, CommandList* commands) {
  LogNotSupported("DoAction", *this);
  if (addCommand) RecordDestroy(commands);
  return false;
}

// Off the grid there is no slot to reach the gatherer through, so nothing happens. Destroy comes
// last because it empties the slots that the record before it needs. The action goes straight into
// the gatherer, while the destruction goes into `commands`.
void MovableMob::DoActionWhenReachGridBorder(CommandList& commands) {
  if (Slots().empty()) return;
  // Set before the item is destroyed, so DoActionsWhenReachGridBorder won't pick it a second time.
  _executed = true;
  Slots().front()->Grid().CommandsGatherer().Record<CommandActionWhenReachGridBorder>(this);
  LogNotSupported("DoActionWhenReachGridBorder", *this);
  Destroy(true, &commands);
}

// Calls ItemBase directly to leave out the remaining hits. The text is "CA2" in every state, and
// its 2 is part of the code.
std::string Caster2X2::GetItemStateAsString() const {
  return ItemBase::GetItemStateAsString();
}

// Destroy calls this before it takes the item off the grid, so at the last hit the slots are still
// set.
void Caster2X2::UpdateState() {
  ItemBaseWithStatesBase::UpdateState();
  if (CurrentState() == 0) LogNotSupported("DoAction", *this);
}

// Skips the number of hits as well. The text is "SN" without a gem, and "SY" followed by the
// colour's id with one.
std::string IronShield::GetItemStateAsString() const {
  return ItemBase::GetItemStateAsString() +
         (HasGem() ? "Y" + std::string(ColorToStringId(_gemColor)) : "N");
}

// The span points at the member itself and is valid only as long as the item lives. Without a gem
// its length is 0, so no colour matches.
std::span<const ElementColor> IronShield::GetMatchReactionColors() const {
  return {&_gemColor, HasGem() ? 1u : 0u};
}

std::span<const ElementColor> IronShield::GetBombReactionColors() const {
  return GetMatchReactionColors();
}

// Returns one colour or nothing, which fits the two constructors in kIronShieldConstructors.
ConstructorData IronShield::GetConstructorData() const {
  return HasGem() ? ConstructorData{_gemColor} : ConstructorData{};
}

}  // namespace Brannick::Core::Battle
