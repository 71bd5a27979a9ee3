"""Creates the animations of units: `python3 fighters.py content/resources` writes the graphs of their animators.

Models are reused, and a state does not reset what it does not animate. Therefore each state contains all parts
that any state moves, in their resting position. The hit happens at the start of "Attack", so the arm must not
swing back before."""
import sys

if "--help" in sys.argv: sys.exit(print(__doc__))
if len(sys.argv) < 2: sys.exit(__doc__)

from shared import save

BODY, WEAPON, COAT, RING = "#Model", "#Model/CHAR_CIT_Weapon", "#Model/Coat", "#Ring/Round"
REST = {f"{BODY}.at.y": 0, f"{BODY}.at.z": 0, f"{BODY}.turn.x": 0, f"{BODY}.turn.y": 0, f"{BODY}.turn.z": 0, f"{BODY}.scale.y": 1,
        f"{WEAPON}.turn.x": 0, f"{RING}.scale.x": 1, f"{RING}.scale.z": 1}
SWITCHES = ("CombatMode", "Moving", "Spawned", "Inspection", "Speaking", "Celebrating", "Dead", "Upgrading")
TRIGGERS = ("Attack", "Respawn", "Jump_Start", "Jump_End", "Active", "Celebrate", "Store", "Spawn")
IN_SCREENS = ("Store_Idle", "InspectIdle", "InspectionIdle", "TownTowerIdle")

BREATH = {f"{BODY}.scale.y": [[0, 1], [0.6, 1.03], [1.2, 1]]}
HAMMER = {f"{WEAPON}.turn.x": [[0, -55], [0.06, 70], [0.3, 0]], f"{BODY}.turn.x": [[0, -10], [0.06, 16], [0.3, 0]], f"{BODY}.at.z": [[0, 0], [0.06, 0.9], [0.3, 0]]}
STAFF = {f"{WEAPON}.turn.x": [[0, -20], [0.06, 24], [0.3, 0]], f"{BODY}.turn.x": [[0, -8], [0.06, 8], [0.3, 0]]}
GUN = {f"{WEAPON}.at.z": [[0, 1.8], [0.05, 0.6], [0.3, 1.8]], f"{BODY}.turn.x": [[0, 0], [0.05, -8], [0.3, 0]]}


def beats(low, high, pairs):
    """Moves back and forth, a quarter of a second each way."""
    return [[0.25 * i, high if i % 2 else low] for i in range(2 * pairs + 1)]


OVER = 8.5  # height for crossing a wall


def graph(name, attack, rest={}, screens={}, death={}, cheer=(-25, 20), leaves=None, walk={}, jump={}, over={}, land={}):
    """rest: the positions of all parts that a state does not animate. screens: different positions for screens,
    which also play some of the states. death, cheer, walk, jump, land: what differs in these states. leaves: the
    parameter that ends a long attack.
    over: the animation from the jump over a wall to the landing."""
    rest = REST | rest

    def state(name, moves, loop=True, events=()):
        places = rest | screens if name in IN_SCREENS else {path: value for path, value in rest.items() if path not in screens or name not in ("Idle", "Celebrate")}
        still = {path: [[0, value]] for path, value in places.items() if path not in moves}
        clip = ({"events": list(events)} if events else {}) | {"curves": moves | still}
        return {"name": name, "clip": clip} | ({"loop": True} if loop else {})

    hops = [[round(0.5 * i + time, 1), high] for i in range(4) for time, high in ((0, 0), (0.2, 2.4), (0.4, 0))] + [[2, 0]]
    states = [
        state("Default", {f"{BODY}.at.y": [[0, 7], [0.18, 0], [0.3, 0.9], [0.42, 0]], f"{BODY}.scale.y": [[0, 1.15], [0.18, 0.75], [0.34, 1.06], [0.46, 1]]},
              False, [[0, "Animator_EnableShadow", 1]]),
        state("Idle", BREATH),
        state("CombatIdle", {f"{BODY}.scale.y": [[0, 1], [0.35, 1.04], [0.7, 1]], f"{WEAPON}.turn.x": [[0, 0], [0.35, -8], [0.7, 0]]}),
        state("Walk", {f"{BODY}.at.y": [[0, 0], [0.14, 0.8], [0.28, 0], [0.42, 0.8], [0.56, 0]], f"{BODY}.turn.z": [[0, -5], [0.28, 5], [0.56, -5]],
                       f"{WEAPON}.turn.x": [[0, -12], [0.28, 12], [0.56, -12]]} | walk, events=[[0, "TriggerAudioEvent", "Step"], [0.28, "TriggerAudioEvent", "Step"]]),
        state("Attack", attack, False),
        state("Power", {f"{WEAPON}.turn.x": [[0, 0], [0.25, -35], [0.6, -35], [0.8, 0]], f"{BODY}.at.y": [[0, 0], [0.25, 1.6], [0.6, 1.6], [0.8, 0]],
                        f"{BODY}.turn.y": [[0, 0], [0.6, 360], [0.8, 360]]}, False),
        state("Jump", {f"{BODY}.at.y": [[0, 0, 0, 50], [0.2, OVER, 16, 16], [0.5, OVER + 2.5], [0.8, OVER]], f"{BODY}.turn.x": [[0, 0], [0.14, -14], [0.7, 8]]} | jump,
              False, [[0, "TriggerAudioEvent", "Leap"]]),
        *([state("Over", over, events=[[0, "TriggerAudioEvent", "Step"], [0.27, "TriggerAudioEvent", "Step"]])] if over else []),
        state("Land", {f"{BODY}.at.y": [[0, OVER], [0.14, 0]], f"{BODY}.turn.x": [[0, 8], [0.14, 0]], f"{BODY}.scale.y": [[0, 1.08], [0.14, 0.78], [0.26, 1]]} | land,
              False, [[0.12, "TriggerAudioEvent", "Land"]]),
        state("Celebrate", {f"{BODY}.at.y": hops, f"{BODY}.turn.y": beats(-12, 12, 4), f"{WEAPON}.turn.x": beats(*cheer, 4)}, events=[[0.1, "TriggerAudioEvent", "Cheer"]]),
        state("Death", {f"{BODY}.turn.x": [[0, 0], [0.3, -82], [0.36, -78], [0.42, -82]], f"{BODY}.at.y": [[0, 0], [0.12, 1.6], [0.3, 0.6], [0.8, 0.6], [1.3, -9]],
                        f"{RING}.scale.x": [[0, 1], [0.2, 0]], f"{RING}.scale.z": [[0, 1], [0.2, 0]]} | death, False, [[0.3, "Animator_EnableShadow", 0]]),
        *(state(name, BREATH) for name in IN_SCREENS)]

    def step(start, to, when=None, share=None, fade=None):
        return {key: value for key, value in (("from", start), ("to", to), ("when", when), ("share", share), ("fade", fade)) if value is not None}

    save(f"{sys.argv[1]}/Looks/{name}.graph", {
        "parameters": {"Selector": 0} | dict.fromkeys(SWITCHES, False) | dict.fromkeys(TRIGGERS, "trigger"),
        "states": states,
        "transitions": [
            step(None, "Default", "Respawn"), step("Default", "Idle", "Active", 1), step(None, "Death", "Dead"),
            step(None, "Power", "Attack, Selector = 1", fade=0.05), step(None, "Attack", "Attack"),
            step(None, "Jump", "Jump_Start"), step("Jump", "Land", "Jump_End", fade=0.04),
            *([step("Jump", "Over", share=1, fade=0.1), step("Over", "Land", "Jump_End", fade=0.04)] if over else []),
            step(None, "Celebrate", "Celebrate", fade=0.1), step("Idle", "Celebrate", "Celebrating", fade=0.1), step("Celebrate", "Idle", "!Celebrating", 1, 0.1),
            *([step("Attack", "Walk", leaves, fade=0.1)] if leaves else []), step("Attack", "CombatIdle", share=1, fade=0.08), step("Power", "CombatIdle", share=1, fade=0.08), step("Land", "Walk", "Moving", 1, 0.06), step("Land", "CombatIdle", share=1),
            step("Idle", "Walk", "Moving", fade=0.1), step("CombatIdle", "Walk", "Moving", fade=0.1), step("Walk", "Idle", "!Moving", fade=0.1),
            step("Idle", "CombatIdle", "CombatMode", fade=0.1), step("CombatIdle", "Idle", "!CombatMode", fade=0.1)]})


graph("Unit", HAMMER)
graph("Caster", STAFF)
graph("Shooter", GUN, {f"{WEAPON}.at.z": 1.8}, death={f"{WEAPON}.turn.x": [[0, 0], [0.3, 82]]}, cheer=(-35, -65))
# The arm flies up and is wound back; then a new stone appears.
STONE = f"{WEAPON}/Stone.scale"
graph("Thrower", {f"{WEAPON}.turn.x": [[0, 0], [0.06, 62], [0.16, 48], [0.3, 54], [1.5, 0]], f"{BODY}.turn.x": [[0, 0], [0.07, 7], [0.25, -2], [0.4, 0]]}
      | {f"{STONE}.{axis}": [[0, 1], [0.03, 0], [1.5, 0], [1.65, 1]] for axis in "xyz"}, {f"{STONE}.{axis}": 1 for axis in "xyz"}, cheer=(0, 40), leaves="Moving")
# It bursts, even if another unit has lit it.
graph("Keg", HAMMER, {f"{COAT}.scale.{axis}": 1 for axis in "xyz"},
      death={f"{COAT}.scale.{axis}": [[0, 1], [0.05, 1.25], [0.1, 0]] for axis in "xyz"} | {f"{BODY}.turn.x": [[0, 0]], f"{BODY}.at.y": [[0, 0], [1.3, 0]]})
# Above all roofs; on screens close to the ring, and the Kite shows its sail. When shot down, the unit falls, tumbles
# and stays on the ground: the Balloon on its side, the Kite with its nose in the earth.
HIGH = 20
for name, turn, lies, tumbles, dives in (("Kite", 30, 2, 335, 62), ("Balloon", 0, 4.5, 98, 0)):
    graph(name, {f"{BODY}.turn.x": [[0, 0], [0.06, 9], [0.3, 0]]}, {f"{COAT}.at.y": HIGH, f"{COAT}.turn.x": 0, f"{COAT}.turn.z": 0}, {f"{COAT}.at.y": 5, f"{COAT}.turn.x": turn},
          {f"{COAT}.at.y": [[0, HIGH, 0, 0], [0.4, lies, -2 * HIGH / 0.4, 0]], f"{COAT}.turn.z": [[0, 0], [0.4, tumbles]], f"{COAT}.turn.x": [[0, 0], [0.4, dives]], f"{BODY}.turn.x": [[0, 0]],
           f"{BODY}.at.y": [[0, 0], [0.8, 0], [1.3, -9]]})
# One leg after the other is lifted and moves forwards, while the others stand still and the body moves over them.
# Crossing a wall may begin long before it: the unit rises on its legs and walks on until it is behind the wall.
LEGS = [f"{BODY}/{name}" for name in ("LeftLeg", "RightLeg", "LastLeg")]
HIP, STEP, REACH = 6.8, 0.54, 20
HANGS = {"#ChatNode.at.y": 13, "#ImpactNode.at.y": 7}  # nodes that rise with the unit


def strides(phase, reach):
    """Returns the swing and the height of a leg during one cycle: a third of it in the air, then evenly back on the
    ground."""
    ahead, back = -6 * reach / STEP, 3 * reach / STEP
    swing, height = [], []
    for sixth in range(0, 7):
        part = round(sixth - phase * 6) % 6
        time, at = round(sixth / 6 * STEP, 3), reach * (1 - part if part < 2 else part / 2 - 2)
        swing.append([time, round(at, 1), round(ahead if part in (1, 2) else back), round(ahead if part in (0, 1) else back)])
        height.append([time, HIP + 1.6 * (part == 1)])
    return swing, height


LONG = 1 + OVER / HIP  # scale of the legs while crossing a wall


def stride(height, reach):
    moves = {f"{BODY}.at.y": [[time, height + up] for time, up in zip((0, 0.09, 0.18, 0.27, 0.36, 0.45, 0.54), (0, 0.3) * 4)],
             f"{BODY}.turn.z": [[0, -2], [0.27, 2], [0.54, -2]]}
    for leg, phase in zip(LEGS, (0, 1 / 3, 2 / 3)):
        moves[f"{leg}.turn.x"], moves[f"{leg}.at.y"] = strides(phase, reach)
    return moves


low = {f"{BODY}.at.y": 0} | HANGS | {f"{leg}.scale.y": 1 for leg in LEGS}
high = {path: LONG if path.endswith("scale.y") else y + OVER for path, y in low.items()}
still = {f"{BODY}.turn.x": [[0, 0]]}
graph("Strider", HAMMER, {f"{leg}.turn.x": 0 for leg in LEGS} | {f"{leg}.at.y": HIP for leg in LEGS} | low, walk=stride(0, REACH),
      jump={path: [[0, low[path]], [0.2, high[path]]] for path in low} | still, over={path: [[0, y]] for path, y in high.items()} | stride(OVER, REACH / LONG),
      land={path: [[0, high[path]], [0.14, low[path]]] for path in low} | still)
