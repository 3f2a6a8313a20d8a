-- A step of a tutorial that shows one message for a while. Its configuration names the text
-- (TextTag) and how long it stays (Seconds).

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager

function OnStart(config)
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
