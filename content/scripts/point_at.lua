-- A step of a tutorial in which the hand points at one thing, and nothing else can be tapped. Its
-- configuration names the thing (Tag) and the screen to open first, if any (Screen). Skipping it
-- ends the tutorial: the next steps need what this one leads to.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager

function OnStart(config)
  if config["Screen"] then
    services.PanelsManager:ShowPanel(PanelType[config["Screen"]])
  end
  tutorials.TutorialTag = config["Tag"]
  tutorials.HandTag = config["Tag"]
  tutorials.ShouldWait = true
  tutorials:SetShowSkipButton(true)
end

function OnFinish()
  tutorials.TutorialTag = ""
  tutorials.HandTag = ""
  tutorials:SetShowSkipButton(false)
end

function OnSkip()
  tutorials:SaveAndStopTutorial("skipped")
end
