-- A step of a tutorial that shows one message for a while. Its configuration names the text
-- (TextTag), how many seconds it stays (Seconds) and the screen to open first, if any (Screen).

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager

function OnStart(config)
  if config["Screen"] then
    services.PanelsManager:ShowPanel(PanelType[config["Screen"]])
  end
  local message = TutorialTooltipConfig()
  message.TranslationTag = config["TextTag"]
  services.PanelsManager:ShowPanel(PanelType.TutorialTooltip, message)
  tutorials.ShouldWait = true
  tutorials.Utils:WaitSeconds(tonumber(config["Seconds"]), function()
    tutorials.ShouldWait = false
  end)
end

function OnFinish()
  services.PanelsManager:HidePanel(PanelType.TutorialTooltip)
end
