-- A step of a tutorial in which the player opens a new hero like a present. When he can take him (Tag),
-- the hand points there, and nothing else can be tapped. The tutorial ends for whoever leaves the summon
-- without him (Hero).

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
      tutorials.ShouldWait = false  -- he has taken him while the tutorial was interrupted
    else
      tutorials:SaveAndStopTutorial("skipped")
    end
  end)
end

function OnFinish()
  tutorials.TutorialTag = ""
  tutorials.HandTag = ""
end
