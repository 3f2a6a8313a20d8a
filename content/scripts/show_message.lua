-- A step of a tutorial that shows one message until the player has read it. Its configuration names
-- the text (TextTag), how far above the middle it stands (Height) and the screen to open first, if
-- any (Screen). Skipping it goes on with the next step.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local panels = services.PanelsManager

function OnStart(config)
  if config["Screen"] then
    panels:ShowPanel(PanelType[config["Screen"]])
  end
  local message = TutorialTooltipConfig()
  message.TranslationTag = config["TextTag"]
  message.ButtonEnabled = true
  message:SetAnchoredPosition(0, tonumber(config["Height"] or "0"))
  panels:ShowPanel(PanelType.TutorialTooltip, message)
  tutorials.ShouldWait = true
  tutorials.Utils:WaitUntil(function()
    return panels:IsVisible(PanelType.TutorialTooltip)
  end, function()
    tutorials.Utils:WaitUntil(function()
      return not panels:IsVisible(PanelType.TutorialTooltip)
    end, function()
      tutorials.ShouldWait = false
    end)
  end)
end
