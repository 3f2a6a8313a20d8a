-- A step of a tutorial in which the player fights on alone, until he has won. After a defeat he is on
-- his own: he knows all that he needs.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local panels = services.PanelsManager

function OnStart()
  tutorials.ShowBattleHints = true
  tutorials.ShouldWait = true
  tutorials.Utils:WaitUntil(function()
    return panels:IsVisible(PanelType.BattleVictory) or panels:IsVisible(PanelType.BattleDefeat)
  end, function()
    if panels:IsVisible(PanelType.BattleDefeat) then
      tutorials:SaveAndStopTutorial("lost")
    else
      tutorials.ShouldWait = false
    end
  end)
end
