-- A step of a tutorial that lasts until the battle waits for the player, or is over. He watches what
-- his move does, and for a moment what it has done.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local panels = services.PanelsManager

function OnStart()
  tutorials.ShouldWait = true
  tutorials.Blocker:MakeClear()
  tutorials.Utils:WaitUntil(function()
    return tutorials.Utils:IsPlayersTurn() or panels:IsVisible(PanelType.BattleVictory)
      or panels:IsVisible(PanelType.BattleDefeat)
  end, function()
    tutorials.Utils:WaitSeconds(0.8, function()
      tutorials.ShouldWait = false
    end)
  end)
end
