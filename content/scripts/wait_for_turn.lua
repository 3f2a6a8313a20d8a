-- A step of a tutorial that lasts until the battle waits for the player, or is over.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local panels = services.PanelsManager

function OnStart()
  tutorials.ShouldWait = true
  tutorials.Utils:WaitUntil(function()
    return tutorials.Utils:IsPlayersTurn() or panels:IsVisible(PanelType.BattleVictory)
      or panels:IsVisible(PanelType.BattleDefeat)
  end, function()
    tutorials.ShouldWait = false
  end)
end
