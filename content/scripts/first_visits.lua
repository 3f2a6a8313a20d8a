-- Explains a screen in a sentence or two when the player opens it for the first time. Every screen has its
-- own tutorial, so that it is explained only once. Events with stages aren't in this list, since they open
-- their rules themselves.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local panels = services.PanelsManager

local visits = {
  TowerPanel = "Tower",
  Portal = "Portal",
  ArenaRanking = "Arena",
  Missions = "Missions",
  BattleEventPanel = "FightEvent",
  CollectHeroesEventPanel = "HeroesEvent",
  SummonEventPanel = "SummonEvent",
  SpinEventPanel = "Wheel",
}

-- Waits until the player has seen the screen and its popups. If he leaves before that, the screen is
-- explained at his next visit.
local function Explain(screen, tutorial)
  tutorials.Utils:WaitSeconds(0.3, function()
    tutorials.Utils:WaitUntil(function()
      return panels:AwaitsPlayer(screen) or not panels:IsVisible(screen)
    end, function()
      if panels:AwaitsPlayer(screen) then
        tutorials:StartTutorial(tutorial)
      end
    end)
  end)
end

for name, tutorial in pairs(visits) do
  local screen = PanelType[name]
  tutorials.Utils:SubscribeOnPanelLoaded(screen, function()
    if not tutorials:IsTutorialCompleted(tutorial) then
      Explain(screen, tutorial)
    end
  end)
end

-- When missions are unlocked, the main screen explains once where they are. Players who already have the
-- arena get the message below instead.
tutorials.Utils:SubscribeOnPanelLoaded(PanelType.MainScreen, function()
  if not panels:IsPanelLocked(PanelType.Missions) and panels:IsPanelLocked(PanelType.Arena)
    and not tutorials:IsTutorialCompleted("Missions")
    and not tutorials:IsTutorialCompleted("FirstMission") then
    Explain(PanelType.MainScreen, "FirstMission")
  end
end)

-- When the arena is unlocked, the main screen explains once where the player finds the tower, the portal and
-- the arena, which is unlocked last. Players who have already visited the arena don't need this.
tutorials.Utils:SubscribeOnPanelLoaded(PanelType.MainScreen, function()
  if not panels:IsPanelLocked(PanelType.Arena) and not tutorials:IsTutorialCompleted("Arena")
    and not tutorials:IsTutorialCompleted("Explore") then
    Explain(PanelType.MainScreen, "Explore")
  end
end)
