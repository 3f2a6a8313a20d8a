-- Explains each rule of the board in the first level that needs it. Every rule has its own tutorial, so that
-- it is explained only once. If a level names two rules, the second one waits for the next such battle.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local panels = services.PanelsManager

local rules = {
  [LevelType.Campaign] = {
    [2] = "Colours",
    [3] = "Walls",
    [4] = "Countdown",
    [5] = "Bombs",
    [6] = "Columns",
    [7] = "Gaps",
    [8] = "YellowPurple",
    [9] = "RisingTiles",
    [10] = "Fury",
    [11] = "Poison",
    [13] = "Chains",
    [14] = "YellowPurple",
    [15] = "Goal",
    [18] = "Rocks",
    [21] = "IronShields",
    [31] = "Coast",
    [41] = "Ashlands",
    [45] = "Imps",
  },
  [LevelType.ExpeditionGold] = {
    [1] = "Rocks",
  },
  [LevelType.ExpeditionGem] = {
    [1] = "IronShields",
    [2] = "YellowPurple",
  },
  [LevelType.ExpeditionHeroShards] = {
    [1] = "Chains",
  },
  [LevelType.GhostTower] = {
    [1] = "Ghosts",
    [2] = "Keys",
  },
  [LevelType.PvP] = {
    [1] = "Gaps YellowPurple",
  },
}

-- Returns the first rule of the level that hasn't been explained yet, or nil.
local function FindNewRule(battle)
  local names = (rules[battle.LevelType] or {})[battle.LevelNo] or ""
  for rule in names:gmatch("%a+") do
    if not tutorials:IsTutorialCompleted(rule) then
      return rule
    end
  end
end

tutorials.Utils:SubscribeOnBattleStarted(function()
  local rule = FindNewRule(panels:GetVisiblePanelByType(PanelType.Battle).VanticBattleGameConfig)
  if not rule then
    return
  end
  tutorials.Utils:WaitUntil(function()
    return tutorials.Utils:IsPlayersTurn() or not panels:IsVisible(PanelType.Battle)
  end, function()
    if tutorials.Utils:IsPlayersTurn() then
      tutorials:StartTutorial(rule)
    end
  end)
end)
