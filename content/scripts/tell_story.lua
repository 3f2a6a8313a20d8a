-- A step of a tutorial that shows the dialogue which is due, if there is one.

local services = GameMaster.FindGameMaster().ServiceLocator
local tutorials = services.TutorialManager
local dialogues = services.DialogueManager

function OnStart()
  if not dialogues.IsAnyDialogInQueue then
    return
  end
  dialogues:ShowAwaitingDialog()
  tutorials.ShouldWait = true
  tutorials.Utils:WaitUntil(function()
    return not services.PanelsManager:IsVisible(PanelType.Dialogue)
  end, function()
    tutorials.ShouldWait = false
  end)
end
