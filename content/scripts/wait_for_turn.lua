-- A tutorial step that lasts until the battle waits for the player's next move, or is over. So he can watch
-- the effect of his last move, and look at the result for a moment.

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
