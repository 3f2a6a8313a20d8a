-- A tutorial step in which the player opens a new hero like a present. The configuration:
--   Tag    the button that claims the hero. When it is visible, the hand points at it, and nothing else can
--          be tapped.
--   Hero   the hero's id. If the player leaves the summon without this hero, the tutorial ends.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager

function OnStart(config)
  tutorials.HandTag = config["Tag"]
  tutorials.ShouldWait = true
  tutorials.Utils:WaitUntil(function()
    return tutorials.Hand.IsShown or not services.PanelsManager:IsVisible(PanelType.SummonPreview)
  end, function()
    if tutorials.Hand.IsShown then
      tutorials.TutorialTag = config["Tag"]
      tutorials.Blocker:ChangeActive(true)
      tutorials.Blocker:MakeClear()
    elseif services.CurrentPlayer:HasHero(tonumber(config["Hero"])) then
      tutorials.ShouldWait = false  -- he claimed the hero while the tutorial was interrupted
    else
      tutorials:SaveAndStopTutorial("skipped")
    end
  end)
end

function OnFinish()
  tutorials.TutorialTag = ""
  tutorials.HandTag = ""
end
