"""Heroes, put together from skins, heads, hair, hats, clothes and what they hold."""

from art.svg import *

SIZE = (260, 340)
SKINS = {"pale": "#fbd9bd", "fair": "#f7c59f", "tan": "#d99a66", "brown": "#a0663d", "dark": "#6d4029",
         "green": "#86c45a", "grey": "#a9b4c9", "straw": "#eccb6b", "violet": "#b99ae6", "blue": "#8fc8ea"}
HAIRS = {"black": "#33273f", "brown": "#7a4526", "red": "#dc5a26", "blond": "#f4c95a", "white": "#e9ecf5",
         "violet": "#7a3fb8", "blue": "#3a7bd5", "green": "#3f9a4e", "pink": "#ee7fb0", "steel": "#8791ad"}

# Each hero's skin, hair, hair colour, hat, face (such as a beard or a smile), clothes, what he holds, and his build
# unless it is the common one.
LOOKS = {
    "brakka": "tan bun red headband stern leather hammer broad",
    "odrun": "dark curls black circlet smile armor hammer", "vessa": "fair long red witch freckles robe firestaff",
    "torvel": "tan bald brown horns beard fur shield broad", "lira": "fair braids red hood freckles dress leafstaff",
    "ondra": "pale bun white none glasses robe book old", "kesh": "brown short black sailor grin tunic horn small",
    "sul": "fair short brown beret wink tunic lute", "marrok": "dark braids black sun stern armor spear",
    "ishka": "pale bob violet none smirk robe orb tall", "grod": "green bald black spikes tusks leather club broad",
    "straw_man": "straw straw blond strawhat stitches tunic fork",
    "bram": "fair bald red goggles beard leather hammer broad", "cyra": "tan bun red flower smile dress potion",
    "dorn": "brown mohawk red none goatee leather drum", "eskil": "pale long blond furcap moustache fur axe",
    "fenja": "pale ponytail red flame grin dress flame", "gorl": "grey bald black helmet tusks armor axe broad",
    "hazel": "fair ponytail brown feather smile leather bow small", "ivo": "pale short green wizard longbeard robe leafstaff old",
    "jara": "dark ponytail green scarf grin tunic pipes", "korb": "brown bald black bucket beard armor hammer small",
    "linnea": "pale long blond leaves freckles dress lantern", "moss": "green leafy green none stern leather daggers small",
    "nerin": "blue long blue fins smirk armor trident tall", "oswin": "fair short white starcap longbeard robe orb old",
    "pell": "fair short blond knight moustache armor shield tall", "quill": "tan short blue feather glasses tunic book small",
    "runa": "dark braids white tiara smile dress frost tall", "sigge": "fair spiky blond headband grin fur daggers small",
    "tavi": "brown spiky black turban smirk robe orb small", "ulla": "pale bun blond baker smile dress bread broad",
    "varg": "tan long brown wolf beard fur shield broad", "wenna": "fair curls red headband freckles tunic kite small",
    "xandor": "grey bald white headcloth goatee robe sunstaff old", "yrsa": "pale ponytail black mask smirk leather daggers",
    "zeno": "dark spiky pink tophat moustache tunic lantern tall", "amaro": "brown long black halo smile robe moonstaff tall",
    "belisa": "violet long pink witch wink robe moonstaff", "corvo": "pale short black raven eyepatch armor scythe tall",
    "straw_knight": "straw straw red knight stitches armor fork"}

# How each build moves, turns and scales the parts of the common body around their joints.
JOINTS = {"body": (130, 312), "arm": (98, 172), "off_arm": (162, 172), "head": (130, 150)}
BUILDS = {"common": {part: ((0, 0), 0, (1, 1)) for part in JOINTS},
          "broad": {"body": ((0, 0), 0, (1.32, .97)), "arm": ((-9, 4), 0, (1.1, 1.1)), "off_arm": ((10, 4), 0, (1.1, 1.1)), "head": ((0, 6), 0, (.94, .94))},
          "small": {"body": ((0, 0), 0, (.86, .76)), "arm": ((4, 34), 0, (.84, .84)), "off_arm": ((-4, 34), 0, (.84, .84)), "head": ((0, 38), 0, (1.04, 1.04))},
          "old": {"body": ((0, 0), -7, (.95, .86)), "arm": ((-25, 20), 0, (.88, .88)), "off_arm": ((-17, 21), 0, (.88, .88)), "head": ((-25, 36), -7, (1, 1))},
          "tall": {"body": ((0, 0), 0, (.96, 1.16)), "arm": ((1, -22), 0, (1.16, 1.16)), "off_arm": ((-1, -22), 0, (1.16, 1.16)), "head": ((0, -26), 0, (.9, .9))}}
# The size of the eyes and of the nose that go with each build.
FACES = {"common": (1, (5.5, 4.5)), "broad": (.88, (10, 7.5)), "small": (1.08, (4.5, 3.5)), "old": (.9, (6.5, 8)), "tall": (.95, (4.5, 7))}
HANGS_ON = {"cape": "body", "hair": "head", "legs": "body", "hand": "arm"}

# The y coordinates of the tops of hats and hair. All others have their top at 48.
HAT_TOPS = {"witch": -4, "wizard": -12, "turban": 4, "tophat": 0, "knight": -4, "flame": 32, "sun": 18, "tiara": 34,
            "hood": 22, "wolf": 12, "raven": 22, "horns": 22, "spikes": 12, "beret": 6, "feather": 2, "sailor": 30, "baker": 2,
            "strawhat": 22, "halo": 16, "furcap": 34, "scarf": 4, "starcap": -12, "headcloth": 26}
HAIR_TOPS = {"bun": 23, "mohawk": 14, "spiky": 30, "leafy": 26, "curls": 39}


def look_of(name, number, hero_class):
    """Returns the look of a hero. A hero who isn't in LOOKS gets a look from his number and class."""
    if name in LOOKS:
        return (LOOKS[name] + " common").split()[:8]
    hold = {"Attacker": "sword axe bow daggers spear", "Tank": "shield hammer", "Mage": "orb firestaff moonstaff",
            "Healer": "book potion lantern", "Support": "lute flag horn"}.get(hero_class, "sword").split()
    wear = {"Attacker": "leather", "Tank": "armor", "Mage": "robe", "Healer": "dress"}.get(hero_class, "tunic")
    pick = lambda words, step: words.split()[number * step % len(words.split())]
    return [pick("fair brown pale dark tan", 3), pick("short long bob curls spiky ponytail bun", 5),
            pick("brown black red blond white blue violet", 4), pick("none headband hood circlet beret feather", 5),
            pick("smile grin smirk freckles stern", 2), wear, hold[number % len(hold)], "common"]


def build_of(name, number, hero_class):
    return look_of(name, number, hero_class)[7]


def built(build, part, drawing):
    """Gives a part of the common body the shape that it has in a build."""
    joint = HANGS_ON.get(part, part)
    return drawing and group(drawing, *BUILDS[build][joint], JOINTS[joint])


def emblem(color, x, y, size, edge=None):
    """The sign of an element, drawn within a circle of this size; `edge` is the color of its outline."""
    form, fill, inside = {
        "Red": ("M0,-19C7,-9 14,-4 13,7C12,16 5,19 0,19C-7,19 -13,14 -13,6C-13,0 -9,-3 -8,-9C-4,-6 -3,-4 -2,-2C0,-7 1,-13 0,-19Z", "#fff0d0",
                flat("M1,-3C5,3 8,6 7,11C6,16 3,17 0,17C-4,17 -7,14 -6,9C-5,5 0,3 1,-3Z", "#ffa63a")),
        "Green": ("M14,-15C-4,-15 -15,-7 -13,10L-16,16L-12,17L-9,13C8,14 16,3 14,-15Z", "#f0ffe0",
                  line("M-11,13L8,-9M-4,5L-5,-5M2,-2L10,-1", "#4c9a3c", 2)),
        "Blue": ("M0,-19C6,-8 13,-1 13,7A13,12 0 0 1 -13,7C-13,-1 -6,-8 0,-19Z", "#eaf6ff", line("M-7,7A7,7 0 0 0 -1,13", "#7ab8f5", 3)),
        "Yellow": (around(0, 0, 8, 19, 12), "#fff6cf", flat(circle(0, 0, 8), "#f5a623")),
        "Purple": ("M4,-17A17,17 0 1 0 16,9A14,14 0 0 1 4,-17Z", "#f6eaff", sparkle(9, -7, 7, "#ffe9a0")),
    }[color]
    return group((line(form, edge, 5) if edge else "") + flat(form, fill) + inside, (x, y), scale=size / 20)


def hair_behind(style, c):
    if style == "long":
        return shape("M80,95C70,150 76,185 88,196Q130,206 172,196C184,185 190,150 180,95Z", dark(c, .15))
    if style == "bob":
        return shape("M80,90C72,130 76,152 90,160H170C184,152 188,130 180,90Z", dark(c, .15))
    if style == "braids":
        return "".join(shape(circle(x, y, 10), c, 4, 3) for y in (150, 166, 182, 197) for x in (82, 178)) \
            + shape("M80,90C74,130 78,148 90,156H170C182,148 186,130 180,90Z", dark(c, .15))
    if style == "ponytail":
        return shape("M165,60C205,50 220,90 200,135C198,148 190,150 186,158C190,120 182,100 168,92Z", c)
    if style == "curls":
        return "".join(shape(circle(*p, 19), dark(c, .1), 5, 3) for p in
                       ((84, 82), (176, 82), (79, 108), (181, 108), (90, 130), (170, 130)))
    return ""


def hair_before(style, c):
    cap = "M83,100C78,62 102,48 130,48S182,62 177,100"
    if style == "short":
        return shape(cap + "C168,94 166,84 160,78C140,86 112,84 100,76C94,84 92,94 83,100Z", c)
    if style == "long":
        return shape(cap + "C166,104 168,82 146,68C126,84 104,88 96,104Q90,108 83,100Z", c)
    if style == "bob":
        return shape(cap + "L172,116C164,100 164,90 158,80C136,84 116,80 104,70C98,90 92,104 86,114Z", c)
    if style == "braids":
        return shape(cap + "C166,98 156,70 130,66C104,70 94,98 83,100Z", c) + line("M130,50V64", dark(c), 3)
    if style == "ponytail":
        return shape(cap + "C168,92 160,76 140,70C122,82 100,84 92,98Z", c) + shape(box(156, 52, 16, 16, 6), GOLD, 4, 3)
    if style == "bun":
        return shape(circle(130, 42, 19), c) + line("M120,42Q130,32 140,42", dark(c), 3) \
            + shape(cap + "C168,100 160,76 130,68C100,76 92,100 83,100Z", c)
    if style == "curls":
        return "".join(shape(circle(*p, 15), c, 5, 3) for p in
                       ((92, 74), (168, 74), (106, 60), (154, 60), (130, 54))) \
            + flat("M94,72Q130,50 166,72L160,82Q130,66 100,82Z", c)
    if style == "spiky":
        return shape("M82,102L74,76L88,78L82,50L104,58L108,34L128,50L146,30L152,54L176,46L170,70L188,72L178,102C170,92 166,88 164,80L148,88L140,76L124,90L114,76L100,90Z", c)
    if style == "mohawk":
        return shape("M116,74C104,40 112,18 140,14C134,22 150,24 152,34C146,36 152,48 146,74Q130,66 116,74Z", c)
    if style == "straw":
        return shape("M84,100L72,112L80,92L66,92L82,80L92,60H168L178,80L194,92L180,92L188,112L176,100L166,84L150,96L140,82L128,98L116,82L104,96L96,84Z", c)
    if style == "leafy":
        return "".join(shape(f"M130,62Q{x},{y - 10} {x2},{y2}Q{x + 20},{y + 30} 130,62Z", c, 4, 3) for x, y, x2, y2 in
                       ((80, 60, 78, 84), (150, 60, 184, 84), (84, 40, 88, 48), (146, 40, 172, 46), (112, 30, 130, 24)))
    return line("M104,66Q112,58 122,56", "#ffffff", 5, .5)  # a bald head only has a shine


def hat(kind, element, c):
    band = lambda color: shape("M83,82Q130,58 177,82L177,93Q130,70 83,93Z", color, 4, 3)
    gem = lambda color=element, y=74: shape(around(130, y, 4, 12, 12), color, 4, 3)
    if kind == "circlet":
        return band(GOLD) + shape(circle(130, 72, 11), element, 4, 3) + flat(circle(130, 73, 4), WHITE)
    if kind == "headband":
        return shape("M174,84L206,78L196,92L208,106L174,94Z", element, 4, 3) + band(element)
    if kind == "tiara":
        return shape("M84,86L92,62L104,72L116,52L130,34L144,52L156,72L168,62L176,86Q130,62 84,86Z", STEEL, 4, 3) + gem("#7fd4ff", 62)
    if kind == "sun":
        return shape("M84,88L74,58L94,66L94,34L112,54L130,18L148,54L166,34L166,66L186,58L176,88Q130,62 84,88Z", GOLD) + shape(circle(130, 62, 10), "#e8474d", 4, 3)
    if kind in ("witch", "wizard"):
        top = ("M92,70Q104,22 150,2Q176,-6 186,22Q168,14 160,28L170,70Z" if kind == "witch"
               else "M90,72Q110,34 124,-12Q146,30 170,72Z")
        return shape(top, element, inside=flat(star(134, 40, 9), "#ffe08a") + flat(star(118, 58, 6), "#ffe08a")) \
            + shape("M58,82Q130,44 202,82Q204,94 190,90Q130,68 70,90Q56,94 58,82Z", element) \
            + line("M92,66Q130,52 168,66", GOLD, 8)
    if kind in ("hood", "wolf", "raven"):
        color = {"hood": element, "wolf": "#8b8fa3", "raven": "#3a3350"}[kind]
        rim = "M130,22C84,26 66,70 72,124Q76,150 96,162L104,150C84,132 84,78 130,70C176,78 176,132 156,150L164,162Q184,150 188,124C194,70 176,26 130,22Z"
        more = ""
        if kind == "wolf":
            more = shape("M84,52L74,12L110,32Z", color) + shape("M176,52L186,12L150,32Z", color) \
                + flat(circle(114, 52, 5), "#ffd34d") + flat(circle(146, 52, 5), "#ffd34d")
            rim = rim.replace("130,70", "130,76")
        if kind == "raven":
            more = shape("M112,48L130,88L148,48Z", GOLD) + flat(circle(108, 46, 6), WHITE) + flat(circle(152, 46, 6), WHITE) \
                + flat(circle(108, 46, 3), INK) + flat(circle(152, 46, 3), INK)
            return shape(rim, color) + more
        return more + shape(rim, color) + (more if kind == "wolf" else "")
    if kind in ("knight", "bucket", "helmet", "horns", "spikes"):
        metal = {"knight": STEEL, "bucket": "#8d97b3", "helmet": "#6f7896", "horns": "#a9825a", "spikes": "#6f7896"}[kind]
        side = "L182,128L164,124L162,92Q130,78 98,92L96,124L78,128" if kind in ("knight", "bucket") else "L180,92Q130,72 80,92"
        dome = f"M78,94C76,52 100,36 130,36S184,52 182,94{side}Z"
        extra = ""
        if kind == "knight":
            extra = shape("M124,40C120,0 160,-10 196,14C206,30 200,44 190,48C186,30 160,24 138,42Z", element)
        if kind == "horns":
            horn = shape("M88,70C58,72 44,50 48,22C62,40 76,44 98,50Z", "#fbeccb")
            extra = horn + mirrored(horn, 130)
        if kind == "spikes":
            extra = "".join(shape(polygon((x - 9, y + 8), (x + dx, y - 26), (x + 9, y + 8)), WHITE, 4, 3)
                            for x, y, dx in ((96, 52, -12), (130, 38, 0), (164, 52, 12)))
        return extra + shape(dome, metal) + shape("M123,37H137V88H123Z", GOLD if kind != "spikes" else dark(metal), 4, 3) \
            + "".join(flat(circle(x, 84, 3.5), light(metal, .6)) for x in (90, 107, 153, 170))
    if kind == "goggles":
        return band("#6a4128") + "".join(shape(circle(x, 76, 14), GOLD, 4, 3) + shape(circle(x, 76, 8), "#8fdcff", 3, 3) for x in (113, 147))
    if kind == "beret":
        return shape("M74,74C66,44 110,28 150,36C196,40 198,66 182,78Q130,56 74,74Z", element) + shape("M168,56C172,16 202,2 214,10C218,36 200,58 176,62Z", "#e8474d") + shape(circle(168, 62, 8), GOLD, 4, 2)
    if kind == "feather":
        return shape("M166,66C176,10 204,-2 214,8C218,36 196,62 174,74Z", light(element)) + band("#6a4128")
    if kind == "sailor":
        return shape("M86,60Q86,30 130,32Q176,30 174,60Z", WHITE) + shape("M78,78Q74,56 130,56Q186,56 182,78Q130,58 78,78Z", element)
    if kind == "baker":
        return shape("M94,74L90,50C66,46 68,16 96,18C106,-2 154,-2 164,18C192,16 194,46 170,50L166,74Q130,58 94,74Z", WHITE) \
            + line("M92,54Q130,40 168,54M114,30L116,40M146,30L144,40", dark(WHITE, .2), 4)
    if kind == "turban":
        return shape("M80,88C66,40 106,22 132,24C170,20 196,46 180,88Q130,60 80,88Z", WHITE, inside=line("M84,76Q130,30 178,46M90,56Q124,56 178,78", dark(WHITE, .2), 4)) + shape(circle(130, 58, 11), element, 4, 3) + shape("M126,46Q120,18 134,4Q146,22 134,46Z", element, 4, 3)
    if kind == "furcap":
        return shape("M78,92C70,50 96,34 130,34S190,50 182,92L190,130Q178,146 164,132L166,92Q130,74 94,92L96,132Q82,146 70,130Z", "#8a5a3a", inside=line("M74,112l10,10M78,126l8,6M186,112l-10,10M182,126l-8,6", "#5b371f", 4)) \
            + shape("M80,94Q70,72 90,66Q96,52 111,57Q120,48 130,54Q140,48 149,57Q164,52 170,66Q190,72 180,94Q130,74 80,94Z", "#efe2c4", 4.5, 4)
    if kind == "scarf":
        return shape("M80,92C60,58 76,30 104,28C106,4 166,0 170,30C200,36 198,66 180,92Q130,60 80,92Z", element, inside=line("M78,62Q124,24 190,60M84,82Q130,44 184,80", "#ffd24a", 7) + line("M74,48Q120,10 186,44", "#ff7fa8", 6)) \
            + shape("M110,40C98,18 112,6 130,16C148,4 166,18 152,40Q130,52 110,40Z", light(element, .25), 4.5, 3) + line("M130,18V40", dark(element), 4)
    if kind == "starcap":
        return shape("M92,74L82,22Q108,28 130,-12Q152,28 178,22L168,74Q130,56 92,74Z", element, inside=flat(star(130, 32, 13), "#ffe08a") + "".join(flat(circle(x, y, 3), "#ffe08a") for x, y in ((102, 44), (158, 44), (112, 58), (148, 58)))) \
            + shape("M84,86Q130,54 176,86L178,70Q130,42 82,70Z", GOLD, 4.5, 3)
    if kind == "headcloth":
        cloth = "M130,30C90,30 76,58 78,92L58,164Q76,180 99,170L98,94Q130,78 162,94L161,170Q184,180 202,164L182,92C184,58 170,30 130,30Z"
        return shape(cloth, GOLD, inside=line("M130,30L84,92M130,30L176,92M110,26L70,84M150,26L190,84M72,104H98M68,124H98M62,144H98M162,104H188M162,124H192M162,144H198", "#3a62b0", 7)) \
            + shape("M82,92Q130,66 178,92L178,80Q130,54 82,80Z", "#3a62b0", 4.5, 3) + shape(circle(130, 62, 11), "#e8474d", 4, 3)
    if kind == "strawhat":
        return shape("M92,66Q94,24 130,22Q166,24 168,66Z", "#dba83c", inside=line("M88,56Q130,44 172,56", "#c2473d", 10)) + shape("M52,80Q130,40 208,80Q130,66 52,80Z", "#e8bd54")
    if kind == "tophat":
        return shape("M96,66L92,8Q130,-2 168,8L164,66Z", element, inside=line("M92,52Q130,42 168,52", GOLD, 10)) + shape("M68,74Q130,48 192,74Q130,76 68,74Z", element)
    if kind in ("leaves", "flower"):
        leaf = "".join(shape(f"M{x},{y}q-10,-14 2,-24q14,10 4,24Z", "#4cb84a", 3, 2) for x, y in
                       ((90, 86), (104, 76), (118, 70), (138, 70), (152, 74), (166, 84)))
        bloom = "".join(shape(circle(168 + dx, 68 + dy, 8), "#ff8fb8", 3, 2) for dx, dy in ((-9, 0), (9, 0), (0, -9), (0, 9))) + flat(circle(168, 68, 6), "#ffe08a")
        return (leaf if kind == "leaves" else "") + bloom
    if kind == "flame":
        return band(GOLD) + group(shape("M0,-34C12,-18 20,-8 16,6Q0,14 -16,6C-20,-6 -8,-12 0,-34Z", "#ff7a2e", 4, 4) + flat("M0,-12Q9,0 5,5Q0,8 -5,5Q-8,-1 0,-12Z", "#ffe08a"), (130, 66))
    if kind == "fins":
        fin = shape("M84,92Q52,74 48,98Q60,100 54,116Q70,112 84,120Z", light(element), 4, 3)
        return fin + mirrored(fin, 130) + band(GOLD)
    if kind == "mask":
        return shape("M82,92Q130,78 178,92L172,118Q150,124 130,112Q110,124 88,118Z", element, 4, 3)
    if kind == "halo":
        return f'<ellipse cx="130" cy="28" rx="34" ry="10" fill="none" stroke="{INK}" stroke-width="12"/><ellipse cx="130" cy="28" rx="34" ry="10" fill="none" stroke="#ffe27a" stroke-width="6"/>'
    return ""


def face(skin, hair, mood, iris, build="common", has_lashes=False):
    head = shape("M84,98C84,64 104,52 130,52S176,64 176,98C176,132 156,152 130,152S84,132 84,98Z", skin)
    ear = shape(circle(84, 108, 9, 11), skin, 5, 3)
    drawn = ear + mirrored(ear, 130) + head
    drawn += flat(circle(99, 126, 9, 6), "#f0705a", .35) + flat(circle(161, 126, 9, 6), "#f0705a", .35)
    if mood == "freckles":
        drawn += "".join(flat(circle(x, y, 1.8), "#b0603a") for x, y in ((96, 122), (103, 126), (97, 130), (157, 122), (164, 126), (158, 131)))
    brow = dark(hair, .2)
    size, nose = FACES[build]
    before, drawn = drawn, ""
    if mood == "wink":
        drawn += eye(111, 107, 13, iris) + line("M138,110Q148,100 160,110", INK, 5)
    elif mood == "stitches":
        drawn += flat(circle(111, 106, 9), INK) + flat(circle(149, 106, 9), INK) + flat(circle(108, 103, 3), WHITE) + flat(circle(146, 103, 3), WHITE)
    elif mood == "eyepatch":
        drawn += line("M84,84L176,118", INK, 5) + eye(111, 107, 13, iris) + shape(circle(149, 108, 15), "#3a3350", 4, 3)
    else:
        drawn += eye(111, 107, 13, iris) + eye(149, 107, 13, iris)
    if mood in ("stern", "tusks", "goatee", "smirk"):
        lid = clipped(flat("M96,94L126,104V90H96Z", dark(skin, .15)), circle(111, 107, 12, 13.7)) + line("M99,97L123,104", INK, 4)
        drawn += lid + mirrored(lid, 130)
    if has_lashes and mood != "stitches":
        lashes = line("M99,100l-7,-4M98,107l-8,-1", INK, 3.5)
        drawn += lashes + ("" if mood == "wink" else mirrored(lashes, 130))
    if build == "old":
        wrinkles = line("M102,124Q110,128 119,124M92,112l-5,3M92,107l-6,-1", dark(skin, .3), 2.5)
        drawn += wrinkles + mirrored(wrinkles, 130)
    drawn = before + group(drawn, around=(130, 107), scale=size)
    if mood in ("stern", "beard", "tusks", "goatee", "smirk"):
        drawn += line("M97,88L121,93M163,88L139,93", brow, 6)
    else:
        drawn += line("M98,91Q109,84 121,89M162,91Q151,84 139,89", brow, 5)
    if mood == "glasses":
        drawn += line(circle(110, 108, 18) + circle(150, 108, 18), INK, 7) + line(circle(110, 108, 18) + circle(150, 108, 18), GOLD, 3.5)
    mouth = {"grin": flat("M115,131Q130,136 145,131Q142,146 130,146Q118,146 115,131Z", "#6b1730") + flat("M118,132Q130,137 142,132L141,136Q130,140 119,136Z", WHITE)
             + line("M115,131Q130,136 145,131Q142,146 130,146Q118,146 115,131Z", INK, 3),
             "wink": flat("M117,131Q130,136 143,131Q140,145 130,145Q120,145 117,131Z", "#6b1730") + line("M117,131Q130,136 143,131Q140,145 130,145Q120,145 117,131Z", INK, 3),
             "smirk": line("M120,136Q134,140 144,130", INK, 4), "stern": line("M119,137H141", INK, 4),
             "stitches": line("M108,132Q130,146 152,132M116,131V141M124,134V145M132,134V145M140,133V143", INK, 3.5)}
    if mood in ("beard", "longbeard"):
        length = 172 if mood == "beard" else 206
        drawn += shape(f"M84,108C88,120 94,124 104,122Q130,116 156,122C166,124 172,120 176,108C182,144 160,{length - 12} 130,{length}C100,{length - 12} 78,144 84,108Z", hair,
                       inside=line(f"M114,146Q118,160 124,{length - 22}M146,146Q142,160 136,{length - 22}", dark(hair), 3))
        drawn += flat("M120,134Q130,138 140,134Q138,143 130,143Q122,143 120,134Z", "#6b1730")
    else:
        drawn += mouth.get(mood, line("M119,134Q130,143 141,134", INK, 4))
    if mood in ("beard", "longbeard", "moustache"):
        drawn += shape("M130,124C118,118 104,124 96,136C110,140 124,138 130,130C136,138 150,140 164,136C156,124 142,118 130,124Z", light(hair, .12), 4, 3)
    if mood == "goatee":
        drawn += shape("M118,143Q130,139 142,143Q140,164 130,170Q120,164 118,143Z", hair, 4, 3)
    if mood == "tusks":
        drawn += shape("M112,140L108,124L120,138Z", WHITE, 3, 0) + shape("M148,140L152,124L140,138Z", WHITE, 3, 0)
    return drawn + shape(circle(130, 121, *nose), dark(skin, .06), 3, 0)


def clothes(kind, element, skin):
    """Returns the cape behind the hero, his legs, his body, and the colour of his sleeves."""
    deep = dark(element, .3)
    cape = shape("M98,158C76,200 66,260 64,298Q130,312 196,298C194,260 184,200 162,158Z", deep)
    boots = {"armor": STEEL, "fur": "#7a4a2c", "leather": "#4b3a5a"}.get(kind, WOOD)
    trousers = {"armor": "#6f7896", "fur": skin, "leather": "#5d4a6b", "tunic": "#6b5146"}.get(kind, "#6b5146")
    legs = "".join(shape(box(x, 238, 23, 58, 4), trousers) + shape(box(x - 4 + 2 * side, 276, 31, 32, 9), boots)
                   for x, side in ((103, -1), (134, 1)))
    belt = shape(box(97, 222, 66, 12, 3), "#6a4128", 4, 3) + shape(box(121, 219, 18, 18, 4), GOLD, 4, 3)
    torso = "M100,162Q130,150 160,162L166,228H94Z"
    if kind == "armor":
        plate = shape(torso, STEEL, inside=line("M130,160V226M100,198Q130,212 160,198", dark(STEEL), 3))
        skirt = shape("M95,230H165L172,262Q130,274 88,262Z", element, inside=line("M118,232L114,266M142,232L146,266", dark(element), 3))
        pads = shape("M78,178Q76,152 106,154L112,176Q94,188 78,178Z", STEEL)
        return cape, legs, skirt + plate + pads + mirrored(pads, 130) + shape("M104,160Q130,174 156,160L152,150Q130,158 108,150Z", element, 4, 3) + belt, STEEL
    if kind == "robe":
        gown = shape("M100,162Q130,150 160,162L166,224L190,304Q130,316 70,304L94,224Z", element,
                     inside=flat("M116,156H144L152,312H108Z", light(element, .75)) + line("M66,298Q130,310 194,298", GOLD, 11))
        return "", shape(box(100, 292, 25, 20, 8), "#4a3a5c") + shape(box(135, 292, 25, 20, 8), "#4a3a5c"), \
            gown + shape("M92,178Q100,154 130,152Q160,154 168,178L130,196Z", light(element, .3)) + shape(circle(130, 178, 9), GOLD, 4, 3) + belt, element
    if kind == "dress":
        gown = shape("M102,162Q130,152 158,162L156,212C176,236 184,262 186,286Q172,294 158,286Q144,296 130,288Q116,296 102,286Q88,294 74,286C76,262 84,236 104,212Z", element,
                     inside=line("M74,276Q88,284 102,276Q116,286 130,278Q144,286 158,276Q172,284 186,276", light(element, .6), 7))
        return "", legs, gown + shape("M110,156Q130,176 150,156L154,186Q130,198 106,186Z", WHITE, 4, 3) + shape(box(103, 206, 54, 11, 4), GOLD, 4, 3), light(element, .75)
    if kind == "fur":
        skirt = shape("M94,230H166L174,266L158,258L148,272L130,260L112,272L102,258L86,266Z", element)
        chest = shape(torso, dark(element, .12), inside=line("M100,162L160,224", "#5b371f", 11))
        ruff = shape("M82,172Q78,158 92,156Q96,146 110,150Q120,144 130,150Q140,144 150,150Q164,146 168,156Q182,158 178,172Q170,184 158,178Q148,186 138,180Q130,188 122,180Q112,186 102,178Q90,184 82,172Z", "#efe2c4")
        return cape, legs, skirt + chest + ruff + belt, skin
    if kind == "leather":
        coat = shape("M100,162Q130,150 160,162L166,226L174,258L152,252L130,264L108,252L86,258L94,226Z", "#5d4a6b" if element != ELEMENTS["Red"] else "#8d5733",
                     inside=line("M114,166L146,206M146,166L114,206", element, 5))
        scarf = shape("M98,160Q130,176 162,160L160,146Q130,156 100,146Z", element)
        return "", legs, coat + belt + scarf, dark(element, .1)
    tunic = shape("M100,162Q130,150 160,162L166,226L176,262Q130,274 84,262L94,226Z", element,
                  inside=line("M112,150V270M130,150V270M148,150V270", light(element, .35), 6))
    collar = shape("M100,164Q98,150 112,152Q130,146 148,152Q162,150 160,164Q152,174 144,166Q137,176 130,167Q123,176 116,166Q108,174 100,164Z", WHITE, 4, 3)
    return "", legs, tunic + belt + collar, WHITE


def weapon(kind, element):
    """What a hero holds, with his hand at 0, 0. Tall things are upright."""
    pole = lambda top, bottom=92, color=WOOD: limb(f"M0,{top}V{bottom}", color, 7, 4)
    jewel = shape(around(0, -92, 6, 17, 17), element, 4, 5) + sparkle(-5, -98, 6)
    claw = shape("M-6,-66Q-28,-80 -20,-104Q-14,-90 -2,-84V-66ZM6,-66Q28,-80 20,-104Q14,-90 2,-84V-66Z", WOOD, 4, 3)
    if kind == "sword":
        return group(shape("M-8,-14L-8,-84L0,-100L8,-84L8,-14Z", "#dfe6f3", inside=flat("M0,-100H9V-14H0Z", STEEL)) + shape(box(-22, -18, 44, 10, 5), GOLD, 4, 3)
                     + limb("M0,-4V14", "#6a4128", 7, 4) + shape(circle(0, 20, 7), element, 4, 2), turn=-14)
    if kind == "daggers":
        return group(shape("M-7,-12L-7,-50L0,-64L7,-50L7,-12Z", "#dfe6f3", inside=flat("M0,-64H8V-12H0Z", STEEL)) + shape(box(-16, -16, 32, 8, 4), GOLD, 4, 2) + limb("M0,-4V12", element, 6, 4), turn=-24)
    if kind == "axe":
        blade = shape("M4,-78C30,-96 40,-86 44,-62C46,-46 40,-34 30,-28C26,-42 16,-48 4,-48Z", "#cfd8ea")
        return pole(-84, 44) + blade + mirrored(blade, 0) + shape(box(-8, -82, 16, 38, 4), element, 4, 3)
    if kind == "hammer":
        return pole(-70, 44) + shape(box(-36, -98, 72, 40, 7), "#9aa5c0", inside=flat("M-16,-100H16V-50H-16Z", GOLD)) + shape(circle(0, -78, 10), element, 4, 3)
    if kind == "club":
        return shape("M-8,30L-18,-70Q-16,-100 4,-100Q24,-98 20,-68L8,30Z", WOOD) + "".join(shape(polygon((x, y - 6), (x + dx, y), (x, y + 6)), WHITE, 3, 0) for x, y, dx in ((18, -80, 16), (17, -58, 16), (-17, -72, -16), (-14, -50, -16)))
    if kind == "spear":
        return pole(-92) + shape("M0,-134L14,-104L0,-88L-14,-104Z", GOLD, 5, 4) + shape("M-12,-88Q0,-80 12,-88L8,-72H-8Z", "#e8474d", 4, 3)
    if kind == "trident":
        return pole(-82, color="#c99a3c") + shape("M-4,-80V-128L0,-136L4,-128V-94H16V-118L22,-126L26,-116V-82H-26V-116L-22,-126L-16,-118V-94H-4Z", GOLD, 4, 3)
    if kind == "fork":
        return pole(-82) + shape("M-4,-80V-128H4V-94H14V-124H22V-84H-22V-124H-14V-94H-4Z", "#8d97b3", 4, 3)
    if kind == "scythe":
        return pole(-104) + shape("M-6,-112C24,-132 54,-114 62,-78C44,-94 24,-98 -6,-94Z", "#cfd8ea")
    if kind == "bow":
        return line("M14,-86L2,0L14,86", WHITE, 2.5) + limb("M14,-86C-30,-60 -26,-20 0,0C-26,20 -30,60 14,86", WOOD, 7, 4) + shape(box(-8, -14, 14, 28, 5), element, 4, 3)
    if kind == "flag":
        return pole(-124) + shape("M4,-122C30,-134 44,-108 74,-120V-72C48,-62 30,-84 4,-72Z", element) + flat(star(36, -96, 13), WHITE)
    if kind in ("orb", "frost", "flame"):
        glow = {"orb": element, "frost": "#8fe0ff", "flame": "#ff8a2e"}[kind]
        core = {"orb": shape(circle(0, -40, 20), element, 5, 6) + sparkle(-7, -47, 8),
                "frost": shape(around(0, -40, 6, 25, 11), "#c9f2ff", 4, 4),
                "flame": shape("M0,-74C14,-54 24,-44 20,-28Q14,-14 0,-14Q-16,-14 -20,-30C-20,-46 -6,-52 0,-74Z", "#ff7a2e") + flat("M0,-46Q12,-30 7,-22Q0,-16 -7,-22Q-12,-30 0,-46Z", "#ffe08a")}[kind]
        return soft(0, -40, 44, 44, glow, .7) + core + sparkle(26, -66, 8) + sparkle(-28, -60, 6)
    if kind == "book":
        return group(shape("M-34,-22Q-16,-34 0,-22Q16,-34 34,-22V14Q16,4 0,14Q-16,4 -34,14Z", element, 5, 0) + shape("M-29,-26Q-14,-36 0,-26Q14,-36 29,-26V6Q14,-2 0,8Q-14,-2 -29,6Z", WHITE, 4, 0)
                     + line("M0,-25V6M-22,-22Q-14,-26 -6,-21M-22,-13Q-14,-17 -6,-12M22,-22Q14,-26 6,-21M22,-13Q14,-17 6,-12", "#a58a6a", 2.5), (0, -6))
    if kind == "potion":
        return group(shape("M-9,-48H9V-30C26,-22 28,4 12,10H-12C-28,4 -26,-22 -9,-30Z", "#dff6ff", inside=flat("M-30,-16H30V14H-30Z", "#ff5a78")) + shape(box(-11, -56, 22, 10, 3), WOOD, 4, 2) + flat("M0,4L-9,-5Q-8,-13 0,-8Q8,-13 9,-5Z", WHITE), (0, -8))
    if kind == "lantern":
        return soft(0, -26, 39, 39, "#ffd76a", .8) + line("M0,-2Q-22,-70 0,-62Q22,-70 0,-2", INK, 0) + shape("M-17,-44H17L21,2H-21Z", "#ffe9a0", inside=flat("M0,-34Q12,-16 7,-8Q0,-2 -7,-8Q-12,-16 0,-34Z", "#ff9a2e")) + shape("M-23,-42L0,-62L23,-42Z", element, 4, 3) + shape(box(-24, 0, 48, 9, 3), element, 4, 3)
    if kind == "horn":
        return shape("M16,2C-22,10 -56,-14 -67,-62L-21,-82C-18,-46 -4,-24 18,-12Z", "#f2dfb6", inside=line("M-52,-26L-20,-46M-24,0L-4,-26", GOLD, 7)) \
            + group(shape(circle(0, 0, 26, 11), GOLD, 5, 3) + flat(circle(0, 1, 17, 6), "#6b4a2e"), (-44, -72), -22) + shape(box(11, -15, 11, 20, 4), GOLD, 4, 2)
    if kind == "pipes":
        return group("".join(shape(box(x, -46, 12, 68 - 8 * i, 5), "#e3bd73", 4, 3) for i, x in enumerate((-30, -18, -6, 6, 18)))
                     + shape(box(-33, -28, 66, 10, 4), element, 4, 3), (0, -6), turn=12)
    if kind == "bread":
        return shape("M-36,-8C-42,-34 -20,-46 0,-46S42,-34 36,-8Q34,2 0,2T-36,-8Z", "#d9954a") + line("M-16,-38L-10,-22M0,-40L6,-24M16,-38L22,-22", "#ffe3ae", 6)
    if kind == "kite":
        return line("M0,0Q-16,-30 -14,-62", WHITE, 3) + group(shape("M0,-42L25,-8L0,38L-25,-8Z", element, inside=flat("M0,-42L25,-8H0ZM0,-8V38L-25,-8Z", "#e8474d"))
                                                              + shape("M-9,40L9,50V40L-9,50Z", "#e8474d", 3, 2), (-14, -106), turn=-10)
    if kind == "drum":
        return group(shape("M-32,-28V10Q0,26 32,10V-28Z", element, inside=line("M-32,-20L-16,16L0,-16L16,16L32,-20", GOLD, 4)) + shape(circle(0, -28, 32, 12), WHITE, 5, 3), (8, -8))
    if kind == "lute":
        return group(limb("M0,-20V-92", WOOD, 8, 4) + shape(box(-10, -112, 20, 24, 5), "#5b371f", 4, 3) + shape(circle(0, 6, 28, 33), "#d9853b") + flat(circle(0, 0, 9), "#5b2f1a") + line("M-3,-90V24M3,-90V24", WHITE, 1.5), turn=34, move=(12, 0))
    if kind == "shield":
        return weapon("sword", element)
    if kind == "leafstaff":
        return pole(-78) + shape("M0,-70C-34,-84 -26,-122 4,-134C30,-112 28,-82 0,-70Z", "#5fcf52") + line("M0,-72L4,-118M2,-94L14,-104M1,-86L-12,-98", "#2f7a34", 3)
    if kind == "firestaff":
        return pole(-78) + claw + soft(0, -98, 38, 38, "#ffb03a", .7) + group(shape("M0,-30C14,-12 20,-4 16,8Q8,20 0,20Q-12,20 -16,6C-18,-6 -4,-12 0,-30Z", "#ff6a2e", 4, 4) + flat("M0,-6Q9,4 5,11Q0,15 -5,11Q-9,4 0,-6Z", "#ffe08a"), (0, -98))
    if kind == "sunstaff":
        return pole(-78) + shape(around(0, -100, 8, 31, 18), GOLD, 5, 4) + shape(circle(0, -100, 12), "#fff0b0", 4, 3)
    if kind == "moonstaff":
        return pole(-78) + shape("M8,-132A28,28 0 1 0 26,-88A23,23 0 0 1 8,-132Z", "#e9d8ff", 5, 4) + sparkle(14, -108, 10, "#ffe9a0")
    return pole(-78) + claw + jewel


def fist(x, y, skin):
    return shape(box(x - 11, y - 11, 22, 22, 9), skin, 5, 3) + line(f"M{x - 3},{y - 4}h9M{x - 3},{y + 3}h9", dark(skin, .45), 2.5)


def open_hand(x, y, skin):
    fingers = f"M{x},{y}l-13,-5M{x},{y}l-6,-14M{x},{y}l3,-16M{x},{y}l11,-12"
    return line(fingers, INK, 14) + flat(circle(x, y, 12.5), INK) + line(fingers, skin, 6.5) + flat(circle(x, y, 8.5), skin)


def hero_parts(name, number, color, hero_class, is_portrait=False):
    """Returns the parts of a hero from the back to the front, each with its name and drawing. In a portrait his free
    hand is lowered: cut off from its arm, it would float beside him."""
    skin, style, hair, hat_kind, mood, wear, held, build = look_of(name, number, hero_class)
    element, skin, hair = ELEMENTS[color], SKINS[skin], HAIRS[hair]
    iris = {"Red": "#c9562e", "Green": "#3fa04a", "Blue": "#3f8fe0", "Yellow": "#c98a1e", "Purple": "#8d55d6"}[color]
    cape, legs, body, sleeve = clothes(wear, element, skin)
    is_up = held in ("book", "potion", "lantern", "orb", "frost", "flame", "horn", "pipes", "bread", "drum")
    hand = (60, 214) if not is_up else (64, 204)
    arm = limb(f"M98,172Q76,186 {hand[0]},{hand[1]}", sleeve, 18)
    tool = weapon(held, element)
    if held in ("flag", "scythe"):
        tool = mirrored(tool, 0)
    is_tall = held.endswith("staff") or held in ("flag", "scythe", "spear", "trident", "fork", "axe", "hammer")
    holding = group(tool, hand, -11 if is_tall else 0) + fist(*hand, skin)
    if held == "shield":
        other = limb("M162,172Q184,186 186,206", sleeve, 18) + shape("M148,184Q184,176 220,184C222,226 210,250 184,264C158,250 146,226 148,184Z", GOLD) \
            + shape("M158,193Q184,187 210,193C211,222 202,240 184,251C166,240 157,222 158,193Z", element, 4) + emblem(color, 184, 218, 18)
    elif held == "daggers":
        other = limb("M162,172Q184,186 200,214", sleeve, 18) + mirrored(group(weapon(held, element), hand), 130) + fist(200, 214, skin)
    elif (is_up or held.endswith("staff")) and not is_portrait:
        other = limb("M162,172Q188,190 202,174", sleeve, 18) + open_hand(204, 168, skin)
    else:
        other = limb("M162,172Q198,190 170,214", sleeve, 18) + fist(168, 214, skin)
    head = hair_behind(style, hair) if hat_kind != "hood" else ""
    covered = hat_kind in ("knight", "bucket", "helmet", "horns", "spikes", "turban", "furcap", "headcloth")
    front = "" if covered else hair_before(style, hair)
    back = shape("M130,26C84,30 72,80 78,130Q130,180 182,130C188,80 176,30 130,26Z", dark(element, .4)) if hat_kind == "hood" else ""
    mask = hat("mask", element, hair) if hat_kind == "mask" else ""
    skull = face(skin, hair, mood, iris, build, wear == "dress" or hat_kind in ("witch", "tiara", "flower", "mask"))
    if mask:
        skull += mask + eye(111, 105, 11, iris) + eye(149, 105, 11, iris)
    head_front = back + skull + front + ("" if mask else hat(hat_kind, element, hair))
    is_in_front = held == "shield"
    parts = [("cape", cape), ("hair", head), ("legs", legs), ("off_arm", "" if is_in_front else other),
             ("body", shape(box(119, 146, 22, 20, 4), dark(skin, .12), 4, 3) + body),
             ("arm", arm), ("hand", holding), ("head", head_front), ("off_arm", other if is_in_front else "")]
    return [(part, built(build, part, drawing)) for part, drawing in parts]


def bust(name, number, color, hero_class):
    """A hero without arms, so that nothing in his hands covers the face of the hero beside him. His head is as high as
    that of a hero with the common build."""
    (x, y), *_ = BUILDS[build_of(name, number, hero_class)]["head"]
    return group("".join(drawing for part, drawing in hero_parts(name, number, color, hero_class) if part not in ("arm", "hand", "off_arm")), (-x, -y))


def hides_neighbours(name, number, hero_class):
    """Whether his ears, hair or hood would cover the face of the hero beside him."""
    _, hair, _, worn, *_ = look_of(name, number, hero_class)
    return hair == "ponytail" or worn in ("fins", "hood", "headcloth")


def portrait_area(name, number, hero_class):
    """Returns the area of head and shoulders, with the same space above each head."""
    _, hair, _, worn, _, _, _, build = look_of(name, number, hero_class)
    top = max(-22, min(HAT_TOPS.get(worn, 48), HAIR_TOPS.get(hair, 48)) - 26)
    size = min(192, 186 - top)
    (x, y), _, (scale, _) = BUILDS[build]["head"]
    return 130 + x - size / 2, 150 + y - (150 - top) * scale, size, size


def hero(*who):
    return "".join(drawing for _, drawing in hero_parts(*who))
