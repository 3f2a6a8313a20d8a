#pragma once

#include <string_view>

// The sounds of the game, for SceneObject::PlaySound and for layouts. Buttons, tabs, switches and
// popups play their sounds automatically. content/sounds.py generates all sounds. A new one needs
// an entry there and a line here.
namespace Brannick::Sounds {

using Name = std::string_view;

// Sounds of the user interface.
inline constexpr Name Tap = "event:/ui/tap";  // any button
inline constexpr Name Back = "event:/ui/back";
inline constexpr Name Tab = "event:/ui/tab";
inline constexpr Name SwitchOn = "event:/ui/switch_on";
inline constexpr Name SwitchOff = "event:/ui/switch_off";
inline constexpr Name PopupOpen = "event:/ui/popup_open";
inline constexpr Name PopupClose = "event:/ui/popup_close";
inline constexpr Name EventOpened = "event:/ui/event_opened";
inline constexpr Name Message = "event:/ui/message";  // mail, news, a finished quest
inline constexpr Name HeroChosen = "event:/ui/hero_chosen";
inline constexpr Name HeroTakenOut = "event:/ui/hero_taken_out";

// Sounds that play when the player gains something.
inline constexpr Name Coins = "event:/rewards/coins";  // a coin arrives at its counter
inline constexpr Name Gems = "event:/rewards/gems";
inline constexpr Name Item = "event:/rewards/item";
inline constexpr Name Reward = "event:/rewards/reward";  // the rewards popup opens
inline constexpr Name Purchase = "event:/rewards/purchase";
inline constexpr Name LevelUp = "event:/rewards/level_up";
inline constexpr Name Milestone = "event:/rewards/milestone";
inline constexpr Name HeroGivenUp = "event:/rewards/hero_given_up";
inline constexpr Name HeroTrained = "event:/rewards/hero_trained";
inline constexpr Name HeroAscended = "event:/rewards/hero_ascended";
inline constexpr Name SummonOpened = "event:/rewards/summon_opened";
inline constexpr Name CardTurned = "event:/rewards/card_turned";
inline constexpr Name Star = "event:/rewards/star";
inline constexpr Name Rare = "event:/rewards/rare";  // something rare is among the rewards
inline constexpr Name WheelStart = "event:/rewards/wheel_start";
inline constexpr Name WheelTick = "event:/rewards/wheel_tick";
inline constexpr Name WheelStop = "event:/rewards/wheel_stop";  // the wheel slows down

// Sounds of the board.
inline constexpr Name TileTap = "event:/board/tap";
inline constexpr Name TileRefusal = "event:/board/refusal";  // the tapped tile can't be matched
inline constexpr Name Match = "event:/board/match";
inline constexpr Name TilesFall = "event:/board/fall";
inline constexpr Name TileFlight = "event:/board/flight";  // a projectile leaves the board
inline constexpr Name BombMade = "event:/board/bomb_made";
inline constexpr Name BombCharge = "event:/board/charge";  // lightning of a colour bomb
inline constexpr Name BlastLine = "event:/board/blast_line";
inline constexpr Name BlastCross = "event:/board/blast_cross";
inline constexpr Name BlastRadial = "event:/board/blast_radial";
inline constexpr Name BlastColor = "event:/board/blast_color";
inline constexpr Name Shuffle = "event:/board/shuffle";
// Blockers that break.
inline constexpr Name Ice = "event:/board/ice";
inline constexpr Name Chains = "event:/board/chains";
inline constexpr Name Cloud = "event:/board/cloud";
inline constexpr Name Shield = "event:/board/shield";
inline constexpr Name IronShield = "event:/board/iron_shield";
inline constexpr Name Wall = "event:/board/wall";
inline constexpr Name Rubble = "event:/board/rubble";
inline constexpr Name PoisonPool = "event:/board/poison";

// Sounds of heroes and enemies in battle. Voices, skills and the steps of a combo have their own
// sound files, which are set in the game's tables.
inline constexpr Name Attack = "event:/battle/attack";
inline constexpr Name Hit = "event:/battle/hit";
inline constexpr Name Critical = "event:/battle/critical";
inline constexpr Name Miss = "event:/battle/miss";
inline constexpr Name Ward = "event:/battle/ward";  // an attack is reflected or has no effect
inline constexpr Name Poison = "event:/battle/poison";
inline constexpr Name Burn = "event:/battle/burn";
inline constexpr Name Bleed = "event:/battle/bleed";
inline constexpr Name Frost = "event:/battle/frost";
inline constexpr Name Delirium = "event:/battle/delirium";
inline constexpr Name Buff = "event:/battle/buff";
inline constexpr Name Debuff = "event:/battle/debuff";
inline constexpr Name Death = "event:/battle/death";
inline constexpr Name Revival = "event:/battle/revival";
inline constexpr Name SkillReady = "event:/battle/skill_ready";
inline constexpr Name SkillUse = "event:/battle/skill_use";
inline constexpr Name TargetMarked = "event:/battle/target_marked";
inline constexpr Name EnemiesCome = "event:/battle/enemies_come";
inline constexpr Name EnemiesGo = "event:/battle/enemies_go";
inline constexpr Name Wave = "event:/battle/wave";
inline constexpr Name BossComes = "event:/battle/boss_comes";
inline constexpr Name Victory = "event:/battle/victory";
inline constexpr Name Defeat = "event:/battle/defeat";

// Music. Screens needn't play it, since the panel type determines the music.
inline constexpr Name MusicIntro = "event:/music/intro";
inline constexpr Name MusicHome = "event:/music/home";
inline constexpr Name MusicBattle = "event:/music/battle";

}  // namespace Brannick::Sounds
