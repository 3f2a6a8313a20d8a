-- A step of a tutorial in which the hand points at one thing, and nothing else can be tapped. Its
-- configuration names the thing (Tag) and, if any, the screen to open first (Screen) and a text
-- (TextTag) that stands so far above the middle (Height). Tab is the tab of the main screen on
-- which the thing lies. Where a tap asks the server for a screen (To), the step ends when that is
-- there: the server may refuse it, or be out of reach. Skipping the step ends the tutorial: the
-- next ones need what it leads to. There is nothing to skip (Skip: "None") where the thing only
-- leads on. "Clear" leaves the rest of the screen bright.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local panels = services.PanelsManager

local function SetScrollEnabled(isEnabled)
  local screen = panels.MainScreen
  local summons = screen and screen:FindTab(MainScreenType.Summon)
  if summons then
    screen:SetScrollEnabled(isEnabled)
    summons:SetScrollEnabled(isEnabled)
  end
end

-- What the hand points at can't be dragged away once its tab has come to rest. Whoever has left the
-- tab before is brought back.
local function HoldTab(tag, tab)
  tutorials.Utils:WaitUntil(function()
    local screen = panels.MainScreen
    return tutorials.HandTag ~= tag or screen ~= nil and not screen:IsBetweenTabs()
  end, function()
    if tutorials.HandTag == tag and panels.MainScreen.CurrentTab == tab then
      SetScrollEnabled(false)
    elseif tutorials.HandTag == tag then
      panels.MainScreen:OpenTab(tab, false)
      tutorials.Utils:Wait(1, function()
        HoldTab(tag, tab)
      end)
    end
  end)
end

local function Say(config)
  local message = TutorialTooltipConfig()
  message.TranslationTag = config["TextTag"]
  message.AnchoredPosition = {X = 0, Y = tonumber(config["Height"] or "0")}
  panels:ShowPanel(PanelType.TutorialTooltip, message)
end

local function AwaitScreen(screen)
  tutorials.Utils:WaitUntil(function()
    return panels:IsVisible(screen)
  end, function()
    tutorials.ShouldWait = false
  end)
end

-- Who goes on after a break may be on the tab already.
local function PassOpenTab(tag)
  local tab = tag:match("^Tab_(%a+)$")
  if tab then
    tutorials.Utils:WaitUntil(function()
      local screen = panels.MainScreen
      return tutorials.HandTag ~= tag or screen ~= nil and screen.CurrentTab == MainScreenType[tab]
    end, function()
      if tutorials.HandTag == tag then
        tutorials.ShouldWait = false
      end
    end)
  end
end

function OnStart(config)
  -- A step that was interrupted may be played again when it has led there already.
  local isThere = config["To"] and panels:IsVisible(PanelType[config["To"]])
  if config["Screen"] and not isThere then
    panels:ShowPanel(PanelType[config["Screen"]])
  end
  tutorials.HandTag = config["Tag"]
  tutorials.ShouldWait = true
  if config["To"] then
    AwaitScreen(PanelType[config["To"]])
  else
    tutorials.TutorialTag = config["Tag"]
  end
  if config["TextTag"] then
    Say(config)
  end
  if config["Clear"] then
    tutorials.Blocker:MakeClear()
  end
  PassOpenTab(config["Tag"])
  SetScrollEnabled(true)
  if config["Tab"] then
    HoldTab(config["Tag"], MainScreenType[config["Tab"]])
  end
  if config["Tag"]:find("^HeroCard_") then
    local heroes = panels:GetVisiblePanelByType(PanelType.Battle).PlayerHeroesInventory
    -- Until the tutorial is over they neither move nor open their large cards.
    heroes:SetScrollVerticalEnabled(false)
    tutorials.ShowHeroCardTooltip = false
  end
  if config["Skip"] ~= "None" then
    tutorials:SetShowSkipButton(true)
    tutorials.SkipButton:UpdatePosition(TutorialSkipButtonPosition.TopRight)
  end
end

function OnFinish()
  tutorials.TutorialTag = ""
  tutorials.HandTag = ""
  tutorials.Hand:Deactivate(true)
  tutorials:SetShowSkipButton(false)
  if panels:IsVisible(PanelType.TutorialTooltip) then
    panels:HidePanel(PanelType.TutorialTooltip)
  end
end

function OnSkip()
  tutorials:SaveAndStopTutorial("skipped")
end
