-- A step of a tutorial that shows one message until the player has read it. Its configuration names
-- the text (TextTag), how far above the middle it stands (Height), the screen to open first, if any
-- (Screen), and the tooltip when it isn't the plain one (Tooltip). There is nothing to skip.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local panels = services.PanelsManager

-- After loading the main screen appears first, and grows dark with the message.
local function IsScreenBright()
  return not panels.MainScreen or panels.MainScreen:AnimationEnd()
end

local function Say(config)
  local tooltip = PanelType[config["Tooltip"] or "TutorialTooltip"]
  local message = TutorialTooltipConfig()
  message.TranslationTag = config["TextTag"]
  message.ButtonEnabled = true
  message.AnchoredPosition = {X = 0, Y = tonumber(config["Height"] or "0")}
  panels:ShowPanel(tooltip, message)
  tutorials.Utils:WaitUntil(function()
    return not panels:IsVisible(tooltip)
  end, function()
    tutorials.ShouldWait = false
  end)
end

function OnStart(config)
  if config["Screen"] then
    panels:ShowPanel(PanelType[config["Screen"]])
  end
  tutorials.ShouldWait = true
  local isArriving = not IsScreenBright()
  if isArriving then
    tutorials.Blocker:MakeClear()
  end
  tutorials.Utils:WaitUntil(IsScreenBright, function()
    if isArriving then
      tutorials.Blocker:ChangeActive(true)
    end
    Say(config)
  end)
end
