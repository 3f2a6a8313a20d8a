-- Explains a screen in a sentence or two when the player opens it for the first time. Each has a
-- tutorial of its own, so that it stays read. Events with stages open their rules themselves.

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

-- He sees the screen first, and its popups. Who has left meanwhile is told the next time.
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

-- Home tells once where tower, portal and arena are, when the arena opens as the last of them. Who has
-- been there knows.
tutorials.Utils:SubscribeOnPanelLoaded(PanelType.MainScreen, function()
  if not panels:IsPanelLocked(PanelType.Arena) and not tutorials:IsTutorialCompleted("Arena")
    and not tutorials:IsTutorialCompleted("Explore") then
    Explain(PanelType.MainScreen, "Explore")
  end
end)
