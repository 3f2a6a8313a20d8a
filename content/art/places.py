"""Backgrounds of 540 x 1170 and banners of 600 x 240. Important things are in the middle, since screens
of other shapes cut off the edges."""

from art.creatures import creature
from art.heroes import emblem, hero
from art.land import *
from art.svg import *
from art.things import THINGS

SIZE = (540, 1170)
ALL = box(0, 0, *SIZE)


def tent(x, y, s, color, flag=line("M0,-146V-184", INK, 5) + shape("M2,-184L32,-174L2,-163Z", GOLD, LINE, 2)):
    stripes = "".join(flat(polygon((0, -150), (a, -62), (a + 16, -62)), color) + flat(polygon((a, -62), (a * 1.06, 0), ((a + 16) * 1.06, 0), (a + 16, -62)), color) for a in range(-72, 72, 32))
    return group(flag + shape("M-76,0L-72,-62Q-20,-92 0,-150Q20,-92 72,-62L76,0Z", "#fff0d4", LINE, 6, stripes)
                 + line("M-72,-62" + "".join("q6,14 12,0" for _ in range(12)), INK, 3) + shape("M-18,0Q-12,-30 0,-52Q12,-30 18,0Z", "#4a2a3a", LINE, 0), (x, y), scale=s)


def castle(x, y, s, wall, roof, lit="#ffe08a"):
    towers = ""
    for a, w, h in ((-74, 26, 74), (-42, 30, 110), (0, 38, 150), (42, 30, 120), (74, 26, 82)):
        towers += shape(box(a - w / 2, -h, w, h, 1), wall, LINE, 4) + shape(polygon((a - w * .72, -h), (a, -h - w * 1.7), (a + w * .72, -h)), roof, LINE, 4) + flat(box(a - 4, -h + 16, 8, 14, 4), lit)
    return group(towers + shape(box(-80, -50, 160, 50, 1), light(wall, .1), LINE, 4) + shape("M-15,0V-20Q0,-40 15,-20V0Z", dark(wall, .3), LINE, 0), (x, y), scale=s)


def rays(x, y, color, alpha=.13):
    return "".join(flat(polygon((x, y), (round(x + 1400 * math.cos(math.radians(a)), 1), round(y + 1400 * math.sin(math.radians(a)), 1)), (round(x + 1400 * math.cos(math.radians(a + 9)), 1), round(y + 1400 * math.sin(math.radians(a + 9)), 1))), color, alpha) for a in range(0, 360, 20))


def fire(x, y, s):
    return soft(x, y - 20 * s, 130 * s, 100 * s, "#ffb03a", .55) + group(limb("M-34,4L34,-8", "#7a4a2c", 11, 3) + limb("M-34,-8L34,4", "#8a5430", 11, 3)
                                                                     + shape("M0,-84C20,-52 36,-38 30,-16Q20,2 0,2Q-22,2 -30,-18C-34,-38 -14,-46 -12,-62Q-4,-56 0,-84Z", "#ff7a2e", LINE, 5) + flat("M0,-44Q18,-22 12,-8Q6,0 0,0Q-8,0 -13,-10Q-14,-24 0,-44Z", "#ffe27a")
                                                                     + "".join(shape(circle(a, 10, 9, 7), "#8d97b3", LINE, 2) for a in (-44, -26, -8, 10, 28, 45)), (x, y), scale=s)


def home(hour="evening"):
    tones = {"evening": ("#4c3f96", "#a85aa8", "#f58a86", "#ffc98a", "#86b848", "#9a70b4"),
             "night": ("#141a48", "#2b3a7e", "#4a5aa8", "#7a84c8", "#34706a", "#46589c")}[hour]
    air, land = tones[3], tones[4]
    light_of = {"evening": soft(150, 470, 300, 200, "#ffe0a0", .8) + sun(150, 480, 44), "night": sun(140, 180, 44, "#e9efff") + stars(3, 120, 460)}[hour]
    clouds = "".join(cloud(x, y, size, {"evening": "#f0a0b4", "night": "#7a88c8"}[hour], a) for x, y, size, a in ((120, 150, 1.1, .75), (430, 200, 1.35, .8), (250, 90, .8, .5), (60, 300, 1, .65), (500, 330, .9, .5), (300, 330, .7, .45)))
    far_castle = far(castle(396, 578, .95, mix("#cdb8e4", tones[5], .25), mix("#8a5cc0", tones[5], .3)), air, .5)
    return sky(box(0, 0, 540, 620), *tones[:4]) + (rays(150, 480, "#ffffff", .08) if hour != "night" else "") + light_of + clouds + mountains(560, tones[5], 4, mix("#ffffff", air, .3), 130) + haze(566, air, 110, .8) + far_castle + wood(572, mix(land, tones[5], .55), 6, 42) + wood(582, mix(land, tones[5], .3), 9, 32, 11) \
        + hill(584, light(land, .12), 9) + hill(632, land, 14, 2) + soft(270, 690, 260, 60, "#fff6a8", .35 if hour != "night" else .1) + sky(box(0, 760, 540, 410), deep(land, .16) + "00", deep(land, .3), dark(deep(land, .42), .35)) + "".join(tree(x, y, size, deep(land, .12)) for x, y, size in ((196, 612, .5), (350, 606, .46), (238, 602, .36))) \
        + "".join(flat(circle(x, y, w, w * .1), deep(land, .5), .35) for x, y, w in ((86, 640, 96), (466, 638, 90))) + tent(86, 638, 1.05, "#e0505a") + tent(466, 636, .98, "#3f7fd8") + tent(296, 606, .4, "#4a9c5e") + limb("M186,628V402", "#7a4a2c", 6, 3) + shape("M162,404H210V492L186,472L162,492Z", "#8a55d8", LINE, 4) + flat(star(186, 436, 13), "#ffe27a") \
        + grass(21, 670, 1130, deep(land, .5), ("#fff3d0", "#ffb0c8", "#ffe27a")) + (flat(ALL, "#1a1a58", .3) + fire(266, 900, .82) if hour == "night" else "") + bush(36, 1150, 1.5, deep(land, .36)) + bush(510, 1156, 1.5, deep(land, .36))


def forest():
    mist = "#dff3ee"
    mill = sky("M-17,0L-11,-58H11L17,0Z", "#fffaf0", "#dccbb8") + sky("M-15,-57Q0,-88 15,-57Z", "#e88a6a", "#c05a50") + flat("M-5,0V-12Q0,-20 5,-12V0ZM-4,-34h8v9h-8Z", "#8a6a60") \
        + "".join(group(line("M0,0V-46", "#8a6a60", 2.4) + flat("M1,-12H11V-45H1Z", "#fff6e4") + line("M1,-12H11V-45H1ZM1,-23H11M1,-34H11", "#a88a78", 1.5), (0, -60), a) for a in (18, 108, 198, 288))
    return heaven("#2f86e8", "#6fbcf8", "#d3f0fc", "#eefaf0") + sun(112, 148, 32) + cloud(60, 52, .8, alpha=.75) + cloud(300, 58, 1, alpha=.9) + cloud(420, 136, 1.15, alpha=.95) + cloud(226, 196, .66, alpha=.7) + cloud(500, 226, .8, alpha=.5) + mountains(344, "#8fb0e0", 7, high=128) \
        + haze(346, mist) + wood(350, "#9ccfc0", 3, 34) + far(castle(432, 350, .46, "#fbeef0", "#e8707a"), "#b8a8d0") + wood(362, "#76bf96", 4, 26, 11) + balloon(212, 224, .68, "#f0786a", "#b8dcf8") + balloon(304, 240, .4, "#f5b72e", "#c8e4f8") + hill(366, "#a6e070", 7) + group(mill, (176, 374), scale=.94) + hill(396, "#8ad650", 9, 2) + soft(250, 410, 230, 46, "#f4ffb0", .6) \
        + sky("M196,520Q306,440 250,412Q226,398 262,378L282,378Q268,398 300,414Q392,452 360,520Z", "#fbeec0", "#ecd490") + "".join(tree(x, y, s, c) for x, y, s, c in ((84, 388, .62, "#5cb450"), (460, 386, .6, "#5cb450"), (30, 408, .98, "#4aa844"), (514, 410, 1, "#4aa844"))) \
        + grass(2, 404, 488, "#4a9a34", ("#ffffff", "#ffe27a", "#ffa8c4")) + below_board("#7a4a3a", "#62bc3e") + bush(18, 508, .8) + bush(528, 508, .74, flowers=("#ffd0e0", "#ffffff"))


def victory():
    """The place where a team celebrates, a little above the edge of the land. The ground below belongs to the panel.
    On tall screens, the panel's sky continues above this picture, so sky and rays fade out at the top."""
    air = sky(box(0, 0, 540, 600), "#5fb0ee", "#a4dcf4", "#eaf6d4", "#fff0b4") + rays(270, 470, "#ffffff", .3)
    seen = sky(ALL, "#ffffff00", *["#ffffff"] * 9)
    return f'<mask id="seen" maskUnits="userSpaceOnUse" x="0" y="0" width="540" height="1170">{seen}</mask><g mask="url(#seen)">{air}</g>' + soft(270, 470, 300, 230, "#fff6c0", .85) + "".join(cloud(x, y, s, "#fffdf0", a) for x, y, s, a in ((70, 190, 1.2, .8), (450, 130, 1.35, .8), (250, 80, .9, .6), (500, 330, .9, .6), (40, 360, .8, .5))) \
        + mountains(540, "#a8c4d8", 7, high=110) + haze(542, "#fff4c8", 80, .8) + far(castle(430, 548, .62, "#fbeef0", "#e8707a"), "#d8c8c0") + wood(548, "#a8d0a0", 3, 34) + wood(556, "#8cc487", 4, 26, 11) + hill(558, "#a6e070", 7) + hill(592, "#8ad650", 9, 2) + soft(270, 610, 250, 40, "#f4ffb0", .7) \
        + "".join(tree(x, y, s, "#5cb450") for x, y, s in ((26, 590, .8), (84, 574, .5), (516, 592, .84))) + grass(2, 600, 676, "#4a9a34", ("#ffffff", "#ffe27a", "#ffa8c4")) + group(below_board("#7a4a3a", "#62bc3e"), (0, 180))


def marsh():
    bare = lambda x, y, s, m, c: group("".join(line("M0,0Q6,-60 0,-112M0,-56Q-34,-74 -46,-124M-28,-84L-60,-96M0,-82Q26,-98 42,-146M22,-108L54,-116M0,-110L-14,-160M0,-110L16,-158", tone, w) for tone, w in ((c, 13), (light(c, .16), 5)))
                                       + flat("M-18,4Q-4,-8 -6,-34H7Q6,-8 20,4Z", c), (x, y), scale=(s * m, s))
    reed = lambda x, y, s: group(line("M0,0Q2,-30 4,-62M0,0Q-8,-26 -14,-40", "#4c8a4a", 3.4) + line("M4,-50V-70", "#8a4a34", 9) + line("M3,-54V-66", "#b87050", 3), (x, y), scale=s)
    fly = lambda d: (lambda x, y: soft(x, y, 15, 15, "#eaff8a", .85) + flat(circle(x, y, 2.4), "#ffffd8"))(d.uniform(20, 520), d.uniform(250, 480))
    hut = line("M-26,0V-30M26,0V-30M-10,4V-30M12,4V-30", "#4a5a4c", 4) + sky("M-32,-28L-28,-62H28L32,-28Z", "#8a7a5c", "#5a5a4a") + sky("M-42,-56L-6,-94L10,-94L42,-56Q0,-66 -42,-56Z", "#7a9a5c", "#4a6a4c") + soft(0, -42, 34, 30, "#ffd87a", .7) + flat(box(-9, -52, 18, 17, 3), "#ffe9a0") + line("M0,-52V-35M-9,-44H9", "#6a5a44", 2) + line("M-38,-28H38", "#4a4a3c", 4)
    return heaven("#27525c", "#4f8f82", "#a8cf98", "#dfe8ae") + sun(216, 222, 30, "#fff8cf") + cloud(260, 66, 1.1, "#a8ccc0", .45) + cloud(420, 130, 1.2, "#a8ccc0", .5) + cloud(60, 236, .9, "#cfe4b8", .4) + hill(322, "#8ab89a", 12, rim=.2) + "".join(bare(x, y, s, m, "#7aa88e") for x, y, s, m in ((120, 336, .4, 1), (206, 330, .3, -1), (300, 334, .36, 1), (404, 332, .46, -1))) \
        + haze(372, "#d4e8b4", 50, .6) + hill(362, "#6ea878", 8, 2, rim=.3) + sky(box(0, 384, 540, 60), "#c8e8c8", "#6cae9c") + "".join(flat(circle(x, y, w, h), "#f0ffe4", a) for x, y, w, h, a in ((170, 398, 90, 4, .7), (220, 408, 60, 3, .5), (360, 416, 110, 4, .45))) + birds("#3a6a66", (302, 222, 20), (334, 242, 15), (276, 246, 13), (314, 264, 11)) + soft(252, 404, 30, 8, "#ffe9a0", .8) + group(hut, (252, 396), scale=.92) + hill(436, "#8cb850", 9, 1, rim=.6) \
        + soft(290, 456, 190, 30, "#f0f8a0", .45) + bare(56, 446, 1.16, 1, "#2a4c48") + bare(492, 450, 1.34, -1, "#2a4c48") + "".join(reed(x, 508, s) for x, s in ((10, 1.1), (28, .9), (46, 1.2), (64, .8), (466, .9), (486, 1.2), (506, 1), (528, 1.2))) \
        + "".join(group(sky("M-6,0L-5,-20H5L6,0Z", "#fffaf0", "#d8c8b8") + line("M-22,-18Q-18,-42 0,-42T22,-18Q0,-10 -22,-18Z", "#5a2a7e", 5) + sky("M-22,-18Q-18,-42 0,-42T22,-18Q0,-10 -22,-18Z", "#d08af0", "#8a3fc0") + flat(circle(-7, -30, 4), WHITE) + flat(circle(7, -26, 3), WHITE), (x, 496), scale=s) for x, s in ((108, 1), (134, .7), (424, 1))) \
        + grass(6, 450, 490, "#4c7a34") + scattered(4, 20, fly) + below_board("#46564a", "#5c9440")


def mountain():
    rock = lambda x, s: group(sky("M-40,0L-30,-34L4,-46L34,-28L44,0Z", "#a8b4d8", "#66729e") + flat("M4,-46L34,-28L44,0H10Z", "#4a5688", .4) + flat("M-33,-30L4,-46L34,-28L20,-24L6,-32L-10,-24Z", "#ffffff"), (x, 504), scale=s)
    cabin = lambda x, y: group(line("M0,-22V0", "#4a5688", 2.5) + sky(box(-15, 0, 30, 22, 6), "#f07a6a", "#b84a58") + flat(box(-11, 5, 9, 8, 2) + box(2, 5, 9, 8, 2), "#eaf6ff"), (x, y))
    ropeway = line("M-20,142Q210,250 424,296", "#5a6a9c", 2) + cabin(186, 250) + cabin(330, 297) + sky("M400,410L412,290H444L456,410Z", "#d8b8a8", "#8a7a94") + sky("M396,298L428,264L460,298Z", "#e8838a", "#a85a78") + flat("M412,281L428,264L444,281Q436,288 428,280Q420,288 412,281Z", "#ffffff") + flat(box(420, 308, 16, 16, 3), "#ffe9a0")
    return heaven("#3a5cc0", "#7aa6ee", "#cfe4fe", "#f4f8ff") + sun(404, 112, 32, "#fffbe0") + cloud(110, 70, 1.1) + cloud(300, 116, .7, alpha=.6) + mountains(390, "#8fa4dc", 15, high=270, count=5) + haze(392, "#dfeaff", 130, .85) + cloud(60, 266, 1.1, alpha=.55) + cloud(470, 280, 1.2, alpha=.6) + mountains(414, "#7f92cc", 22, high=120) \
        + ropeway + haze(416, "#eaf2ff", 60) + wood(418, "#8fb0cc", 5, 36) + "".join(pine(x, y, s, "#4a8a92") + group(flat("M0,-103L-9,-84Q0,-80 9,-84Z", "#ffffff"), (x, y), scale=s) for x, y, s in ((70, 440, .7), (22, 452, 1), (476, 440, .74), (520, 454, 1.05))) \
        + hill(436, "#dfeafc", 9) + hill(468, "#f0f6ff", 8, 2) + soft(270, 466, 210, 30, "#ffffff", .9) + rock(64, .8) + rock(486, .9) + scattered(8, 60, lambda d: flat(circle(d.uniform(0, 540), d.uniform(0, 500), d.uniform(1.5, 4)), "#ffffff", .85)) + below_board("#566088", "#dce8fa")


def desert():
    cactus = lambda x, y, s: group(line("M0,0V-84M0,-30H-24V-58M0,-44H24V-70", "#2c5e3c", 20) + line("M0,0V-84M0,-30H-24V-58M0,-44H24V-70", "#5aa858", 14) + line("M-3,-4V-82M-27,-36V-56M21,-48V-68", "#a0dc88", 3, .8) + flat(circle(0, -94, 6), "#ff7a9a"), (x, y), scale=s)
    mesa = lambda x, y, w, h, c: sky(polygon((x, y), (x + w * .12, y - h * .5), (x + w * .2, y - h), (x + w * .78, y - h), (x + w * .86, y - h * .46), (x + w, y)), light(c, .2), c, light(c, .3)) + flat(polygon((x + w * .52, y), (x + w * .56, y - h), (x + w * .78, y - h), (x + w * .86, y - h * .46), (x + w, y)), deep(c, .25), .35) \
        + "".join(line(f"M{x + w * a},{y - h * b}H{x + w * (a + .3)}", deep(c, .3), 3, .35) for a, b in ((.22, .84), (.3, .66), (.16, .4)))
    ruin = "".join(sky(box(x, 398 - h, 20, h + 8, 2), "#fff0cc", "#d8a86a") + flat(box(x + 13, 398 - h, 7, h + 8), "#a0703f", .4) + flat(box(x - 4, 392 - h, 28, 8, 2), "#fff4d8") for x, h in ((330, 60), (364, 78), (398, 36))) + flat(box(324, 310, 70, 10, 2), "#fbe4b4")
    camel = lambda x, y, s: group(line("M-14,-12V0M-8,-12V0M8,-12V0M14,-12V0M16,-18Q24,-16 25,-32L32,-31", "#a8603c", 4) + flat("M-18,-10Q-20,-24 -10,-24Q-4,-36 3,-25Q10,-34 18,-20V-10Z", "#a8603c") + flat("M-10,-24Q-4,-36 3,-25L2,-12H-8Z", "#8a4a9c"), (x, y), scale=s)
    carpet = sky("M-46,-2Q-22,-16 0,-1T46,-4L40,12Q20,24 -2,14T-52,14Z", "#b47ae8", "#6a3aa0") + line("M-48,6Q-22,-6 -1,7T42,5", "#ffe27a", 3) + sky("M-12,0Q-12,-24 0,-24T14,2Q2,6 -12,0Z", "#fff4dc", "#d8b8a0") + flat(circle(0, -29, 7), "#8a5440") + flat("M-9,-30Q-6,-42 2,-41T9,-30Q0,-34 -9,-30Z", "#fff4dc")
    return heaven("#e8674a", "#ff9f5a", "#ffd58a", "#fff2c4") + rays(270, 250, "#ffffff", .07) + sun(270, 226, 42, "#fff0b0") + cloud(90, 96, 1, "#ffe0c8", .6) + cloud(440, 140, 1.2, "#ffe0c8", .65) + cloud(330, 60, .7, "#ffe0c8", .5) + mesa(-40, 372, 190, 130, "#e88a6a") + mesa(420, 372, 170, 160, "#e88a6a") + mesa(150, 372, 90, 60, "#f0a07a") \
        + haze(376, "#ffe8b8", 80) + group(carpet, (194, 246), -8) + hill(374, "#ffcf80", 12) + "".join(camel(x, y, s) for x, y, s in ((132, 386, .9), (176, 385, 1), (224, 381, 1))) + far(ruin, "#ffd8a0") + hill(404, "#fbbf68", 12, 2) + soft(260, 440, 220, 40, "#fff4c4", .6) + "".join(line(f"M{x},{y}q40,-10 80,0t80,0", "#d8903f", 3, .4) for x, y in ((60, 440), (250, 426), (320, 464), (20, 474))) \
        + cactus(96, 442, .62) + cactus(446, 444, .6) + cactus(40, 492, 1.05) + cactus(500, 494, 1.15) + below_board("#8a5238", "#eba850")


def coast():
    wave = lambda x, y, w: line(f"M{x},{y}q{w / 4},-5 {w / 2},0t{w / 2},0", "#ffffff", 2.6, .65)
    lighthouse = sky("M-17,0L-12,-112H12L17,0Z", "#fff8ec", "#f4dcc8") + clipped(flat("M-20,-20H20V-44H-20ZM-20,-68H20V-90H-20Z", "#e8585e") + flat("M4,0V-120H20V0Z", "#6a3a6a", .22), "M-17,0L-12,-112H12L17,0Z") + line("M-17,0L-12,-112H12L17,0Z", "#7a4a68", 2) + shape(box(-12, -134, 24, 22, 2), "#ffe27a", 2, 3) + shape("M-17,-134L0,-156L17,-134Z", "#a03a5a", 2, 3) + line("M-17,-112H17", "#7a4a68", 5)
    shell = lambda x, y, s, c: group(shape("M0,0L-14,-12Q-12,-26 0,-28Q12,-26 14,-12Z", c, LINE, 3) + line("M0,-2V-24M-3,-4L-9,-20M3,-4L9,-20", dark(c, .3), 2), (x, y), scale=s)
    palm = lambda x, y, s, m: group(line("M0,0Q10,-60 -6,-120", "#6a3f30", 16) + line("M0,0Q10,-60 -6,-120", "#a8704a", 10) + "".join(line(f"M{5 - i},{-20 - i * 22}l-9,-3", "#6a3f30", 3) for i in range(5))
                                    + "".join(line(path, "#1f6a4a", 4) + sky(path, "#7ad070", "#2f9a5a") for path in ("M-6,-120Q-60,-160 -92,-104Q-56,-128 -6,-120Z", "M-6,-120Q-50,-120 -66,-62Q-36,-104 -6,-120Z", "M-6,-120Q40,-170 84,-116Q44,-134 -6,-120Z", "M-6,-120Q40,-116 56,-64Q26,-104 -6,-120Z", "M-6,-120Q-16,-176 22,-184Q0,-160 -6,-120Z")), (x, y), scale=(s * m, s))
    return heaven("#1f86d8", "#6cc8f2", "#d4f4f4", "#eafaf4") + sun(140, 140, 34) + cloud(64, 78, 1, alpha=.8) + cloud(320, 60, 1.1, alpha=.9) + cloud(236, 196, .7, alpha=.7) + cloud(470, 214, 1, alpha=.55) + haze(318, "#f4fff8", 50, .6) + sky("M0,318H540V470H0Z", "#2a94c4", "#52c4cc", "#9ae8d8") + soft(140, 322, 70, 30, "#fff8d0", .8) \
        + "".join(wave(x, y, w) for x, y, w in ((30, 342, 50), (150, 356, 70), (270, 338, 44), (90, 384, 80), (236, 392, 60), (330, 368, 50))) + sky("M346,408Q366,346 420,338Q500,322 560,352V430H360Z", "#a8b498", "#6a7a78") + clipped(flat("M340,350Q420,320 560,340V362Q440,340 340,370Z", "#7cc45a") + line("M380,380l14,30M430,372l10,40M490,370l-6,40", "#55685e", 4, .5), "M346,408Q366,346 420,338Q500,322 560,352V430H360Z") \
        + soft(428, 196, 110, 66, "#fff3b0", .7) + birds("#ffffff", (214, 240, 22), (248, 220, 16), (184, 264, 14), (306, 236, 18), (332, 256, 13)) + group(lighthouse, (428, 342)) + group(sky("M-40,0Q0,16 40,0L32,18Q0,26 -32,18Z", "#b87848", "#7a4630") + line("M0,2V-58", "#5a3a3a", 4) + sky("M4,-56L36,-8H4Z", "#ffffff", "#ffd8c0") + flat("M-4,-50L-26,-8H-4Z", "#ff8a7a"), (190, 370), scale=.8) + line("M-10,430Q140,408 280,424T560,420", "#ffffff", 9, .8) + hill(430, "#fbe2a4", 7, 1.4) + soft(270, 462, 220, 30, "#fffbe0", .7) \
        + scattered(31, 50, lambda d: flat(circle(d.uniform(0, 540), d.uniform(446, 496), d.uniform(1.5, 3)), "#d0ac68", .6)) + palm(34, 480, 1.2, 1) + shell(126, 478, .9, "#ffb0b8") + shell(478, 484, 1, "#c8b0f0") + group(shape(star(0, 0, 15), "#ff9a5a", LINE, 3), (420, 480)) + below_board("#7a6248", "#f0d08a")


def ashland():
    burnt = lambda x, y, s, m: group("".join(line("M0,0Q5,-70 0,-128M0,-62L-34,-98M-20,-84L-24,-116M0,-78L30,-112M18,-98L40,-102", c, w) for c, w in (("#2a1a28", 11), ("#5a3a48", 4))), (x, y), scale=(s * m, s))
    glass = lambda x, s: soft(x, 480, 50 * s, 44 * s, "#8affe8", .4) + group("".join(sky(polygon((a - w, 0), (a + t - w * .4, -h), (a + t + w * .5, -h * .82), (a + w, 0)), light(c, .5), c, deep(c, .3)) + line(polygon((a - w, 0), (a + t - w * .4, -h), (a + t + w * .5, -h * .82), (a + w, 0)), "#1f5a68", 2) for a, w, t, h, c in ((-20, 11, -12, 44, "#5fd0c8"), (18, 10, 12, 38, "#5fb0d8"), (0, 14, 0, 70, "#8af0dc"))), (x, 498), scale=s)
    drake = lambda x, y, s: group(flat("M-34,-16Q-14,-20 -5,-3Q0,-8 3,-6Q12,-24 36,-22Q24,-12 20,-2Q12,-4 6,4Q0,12 -10,12L-20,20L-18,12L-24,8Q-12,8 -8,3Q-16,-4 -22,-4Q-26,-12 -34,-16ZM3,-6Q8,-12 16,-10L20,-7L10,-1Z", "#4a2a3a"), (x, y), scale=s)
    volcano = "M40,404Q150,340 214,206Q246,222 270,212Q300,226 330,206Q398,344 520,404Z"
    return heaven("#2c1c38", "#7a3448", "#e0704a", "#ffc07a") + soft(272, 210, 250, 210, "#ffa04a", .75) + "".join(cloud(x, y, s, "#6a4450", a) for x, y, s, a in ((270, 150, 1.1, .8), (330, 96, 1.5, .75), (210, 60, 1.6, .6), (90, 130, 1.2, .45), (460, 170, 1.3, .5))) + mountains(394, "#7a4a58", 33, "#a06a6a", 90) \
        + sky(volcano, "#7a4a54", "#5a3a4c", "#8a5458") + clipped(flat("M290,200L340,290L330,404H560V200Z", "#2a1838", .3) + flat("M232,200L262,290L244,330L276,410H316L292,324L306,280L300,200Z", "#ff7a2e") + flat("M250,200L274,286L260,324L290,410H302L280,324L292,280L288,200Z", "#ffe27a") + line("M184,346L170,362L182,380L168,408", "#ff7a2e", 6) + line("M184,346L170,362L182,380L168,408", "#ffe27a", 2), volcano) + soft(272, 208, 70, 26, "#fff0a0", .9) + drake(148, 252, .9) + drake(364, 202, .6) \
        + haze(408, "#ff9a6a", 60, .5) + hill(398, "#8a5f60", 10) + hill(436, "#75525c", 9, 1) + soft(280, 452, 200, 34, "#ffb07a", .35) + line("M330,500Q372,470 352,450T396,428", "#ff8a3a", 7, .9) + line("M330,500Q372,470 352,450T396,428", "#ffe27a", 2.6) + burnt(104, 440, .62, -1) + burnt(440, 440, .6, 1) + burnt(46, 484, 1.2, 1) + burnt(496, 486, 1.3, -1) + glass(150, .7) + glass(432, .9) \
        + scattered(14, 60, lambda d: flat(circle(d.uniform(0, 540), d.uniform(120, 500), d.uniform(1.2, 3)), d.choice(("#ffd27a", "#ff9a4a")), .9)) + below_board("#5a4248", "#6e4e58")


def kingdom():
    pillar = lambda x, h, s: group(sky(box(-17, -h, 34, h, 2), "#e8def8", "#a898cc") + "".join(flat(box(a, -h, 4, h, 1), "#7a6aa8", .5) for a in (-9, 0, 9)) + flat(box(8, -h, 9, h), "#4a3a7e", .3) + sky(box(-24, -10, 48, 12, 3), "#ece4fa", "#a898cc") + sky(f"M-24,{-h}L-20,{-h - 14}L-4,{-h - 9}L6,{-h - 20}L24,{-h - 12}V{-h}Z", "#f4eeff", "#b8a8d8"), (x, 474), scale=s)
    lantern = lambda x, y: soft(x, y, 56, 56, "#ffd27a", .8) + group(THINGS["lantern"], (x - 24, y - 26), scale=.28)
    return heaven("#1c1850", "#4c3a98", "#b06ab0", "#ffc090") + stars(17, 110, 260) + sun(420, 108, 30, "#fff0d0") + cloud(90, 120, 1.1, "#b08ad0", .4) + cloud(300, 70, .9, "#b08ad0", .35) + cloud(450, 224, 1, "#e0a0c0", .45) + mountains(356, "#7a68b0", 19, "#e0d4ff", 120) + haze(360, "#ffc8a8", 90, .6) + soft(262, 330, 190, 110, "#ffd8a0", .45) \
        + far(castle(262, 388, 1.42, "#c0b0e0", "#6a4c9c", "#ffe08a"), "#7a58a8", .5) + "".join(sky_lantern(x, y, s) for x, y, s in ((188, 244, .74), (216, 206, .5), (164, 280, .42), (330, 256, .7), (306, 212, .46), (366, 282, .4))) + wood(388, "#5a6a94", 8, 28) + hill(384, "#6c86a0", 9, rim=.3) + sky("M210,520Q262,440 246,388L278,388Q274,440 330,520Z", "#fff0f4", "#c8b8dc") + "".join(line(f"M{270 - w},{y}H{270 + w}", "#8a7ab0", 2.4, .5) for y, w in ((408, 14), (430, 20), (456, 28), (484, 40))) \
        + soft(266, 450, 190, 36, "#ffe0b8", .35) + pillar(122, 74, .76) + pillar(424, 96, .8) + pillar(48, 140, 1) + pillar(498, 156, 1) + lantern(176, 462) + lantern(366, 462) + grass(23, 440, 492, "#35606a", ("#e8d8ff", "#ffe27a")) + below_board("#54486e", "#5c8a86")


def ring(x, y, r, stone="#5a4a96", core="#8a6af0"):
    """A gate of twelve stones with a whirl in it."""
    def blade(start, wide):
        edge = lambda turn: [(round(x + r * 1.06 * t * math.cos(start + turn + 2.6 * (1 - t)), 1), round(y + r * 1.06 * t * math.sin(start + turn + 2.6 * (1 - t)), 1)) for t in [i / 20 for i in range(1, 21)]]
        return polygon(*edge(0), *edge(wide)[::-1])
    whirl = "".join(flat(blade(i * math.tau / 9, w), c, a) for w, c, a in ((.42, light(core, .3), .75), (.2, light(core, .7), .85)) for i in range(9))
    stones = "".join(group(shape(f"M{x - (r + 34) * .252:g},{y - (r + 34) * .967:g}A{r + 34},{r + 34} 0 0 1 {x + (r + 34) * .252:g},{y - (r + 34) * .967:g}L{x + r * .252:g},{y - r * .967:g}A{r},{r} 0 0 0 {x - r * .252:g},{y - r * .967:g}Z", stone if i % 2 else light(stone, .1), 2.5, 4), turn=i * 30, around=(x, y)) for i in range(12))
    signs = "".join(soft(a, b, 15, 15, light(core, .5), .8) + emblem(list(ELEMENTS)[i % 5], a, b, 9) for i in range(12) for a, b in ((x + (r + 17) * math.sin(i * math.pi / 6), y - (r + 17) * math.cos(i * math.pi / 6)),))
    return soft(x, y, r * 2.1, r * 2.1, core, .75) + line(circle(x, y, r + 17), INK, 40) + flat(circle(x, y, r), dark(core, .45)) + clipped(whirl + soft(x, y, r * .75, r * .75, "#ffffff", 1, .12), circle(x, y, r)) + stones + line(circle(x, y, r), INK, LINE + 1) + signs


def summon():
    """A background whose sky ends in a single colour, which continues above it on tall screens."""
    shaft = box(14, 200, 66, 600, 3)
    pillar = soft(47, 130, 120, 120, "#b48aff", .6) + sky(shaft, "#8a74d8", "#6a52b8", "#463088", x=1, y=0) + "".join(line(f"M{x},212V782", "#3a2678", 3, .5) for x in (26, 68)) + line(shaft, INK, LINE) + shape(box(2, 176, 90, 34, 5), "#8a76d8", LINE, 6) + shape(box(2, 780, 90, 40, 5), "#8a76d8", LINE, 6) \
        + "".join(soft(47, 260 + i * 84, 30, 30, "#8af0ff", .55) + emblem(list(ELEMENTS)[i % 5], 47, 260 + i * 84, 17) for i in range(6)) + group(THINGS["ascension_crystal"], (-6, 64), scale=1.08)
    steps = "".join(shape(f"M{270 - w},{y}V{y + 42}A{w},{w * .22} 0 0 0 {270 + w},{y + 42}V{y}Z", "#6a55b0", LINE, 6, sky(box(270 - w, y, 2 * w, 110), "#ffffff00", "#2a146080", "#1a0c48c0", x=1, y=0)) + shape(circle(270, y, w, w * .22), "#9a86e4", LINE, 4) for w, y in ((212, 850), (164, 800), (120, 752)))
    floor = "".join(line(f"M270,800L{x},1170", "#8a6ad0", 2.5, .4) for x in range(-260, 820, 90)) + "".join(line(circle(270, 880, r, r * .34), "#8a6ad0", 2.5, .35) for r in (270, 360, 480))
    return sky(ALL, "#1a1044", "#48289a", "#7448c8", "#2c1866", "#140c32") + stars(11, 120, 500) + rays(270, 450, "#c0a0ff", .1) + sky(box(0, 0, 540, 240), "#1a1044", "#1a104400") + soft(270, 900, 380, 170, "#7a50e0", .6) + floor + pillar + mirrored(pillar, 270) + ring(270, 450, 150) + flat(circle(270, 450, 148), "#4a2a9e", .45) + soft(270, 450, 150, 150, "#e8dcff", .75) \
        + steps + flat(circle(270, 750, 106, 21), "#bff4ff") + soft(270, 750, 150, 46, "#8af0ff", .8) + sky(polygon((166, 752), (186, 430), (354, 430), (374, 752)), "#d9f4ff00", "#cfeeff70") + scattered(17, 26, lambda d: sparkle(d.uniform(150, 390), d.uniform(380, 740), d.uniform(4, 10))) + "".join(soft(x + 100, y + 110, 150, 130, "#9a7aff", .45) + group(THINGS["ascension_crystal"], (x, y), scale=2) for x, y in ((-70, 1000), (410, 1000)))


def tower():
    dice = random.Random(31)
    rows = "".join(flat(box(x + (row % 2) * 26, 15 + row * 26, 49, 23, 4), dice.choice(("#8a94c6", "#7f89bb", "#959fd0", "#858fc2", "#7780b0"))) for row in range(-1, 42) for x in range(60, 480, 52))
    rims = "".join(flat(f"M124,{y + 22}Q270,{y + 72} 416,{y + 22}V{y + 52}Q270,{y + 104} 124,{y + 52}Z", "#1c1a50", .34) + shape(f"M108,{y}Q270,{y + 50} 432,{y}V{y + 28}Q270,{y + 78} 108,{y + 28}Z", "#a4aedc", LINE, 7) + "".join(line(f"M{x},{y + 4 + 24 * math.sin((x - 108) / 324 * math.pi):.0f}v24", "#5a6296", 2.5, .7) for x in range(150, 420, 40)) for y in (130, 350, 570, 790))
    windows = "".join((soft(x, y, 76, 76, "#ffc04a", .55) if lit else "") + shape(f"M{x - 27},{y + 38}V{y}A27,27 0 0 1 {x + 27},{y}V{y + 38}Z", "#a4aedc", LINE, 5) + sky(f"M{x - 18},{y + 32}V{y}A18,18 0 0 1 {x + 18},{y}V{y + 32}Z", *(("#fff0a8", "#ffb03a") if lit else ("#2a2f66", "#40488c")))
                      + line(f"M{x - 18},{y + 32}V{y}A18,18 0 0 1 {x + 18},{y}V{y + 32}ZM{x},{y - 18}V{y + 32}M{x - 18},{y + 6}H{x + 18}", INK, 3) + shape(box(x - 32, y + 32, 64, 11, 3), "#b4bce6", LINE, 3) for x, y, lit in ((270, 64, 1), (200, 280, 1), (340, 280, 0), (270, 500, 1), (200, 706, 0), (340, 706, 1)))
    shadow = sky(box(90, -20, 380, 1110), "#ffffff38", "#ffffff10", "#1c1a5000", "#1c1a5080", "#1c1a50c0", x=1, y=0)
    moon = sun(62, 220, 44, "#dfe6ff") + "".join(flat(circle(62 + a, 220 + b, r), "#c4cdf0", .7) for a, b, r in ((-14, -10, 9), (12, 8, 12), (-6, 20, 6), (18, -20, 5)))
    return sky(ALL, "#10164a", "#27347e", "#4656b0", "#6a70c4", "#2c3a78") + stars(5, 150, 800) + moon + "".join(cloud(x, y, s, "#7f8cd8", a) for x, y, s, a in ((480, 300, 1.3, .7), (40, 480, 1.4, .6), (500, 640, 1.3, .65), (60, 800, 1.2, .5))) + mountains(1010, "#5a68b4", 6, "#d4dcff", 190) + haze(1012, "#8a94dc", 130, .7) + wood(1014, "#3c5a90", 4, 54, 17) + hill(1016, "#2c5470", 10) \
        + clipped(flat(ALL, "#5f689c") + rows + shadow, "M130,-20H410V930L450,1084H90L130,930Z") + line("M130,-20V930L90,1084H450L410,930V-20", INK, LINE + 2) + rims + windows + soft(270, 1010, 150, 120, "#ffc04a", .6) + shape("M206,1084V990A64,64 0 0 1 334,990V1084Z", "#a4aedc", LINE, 6) + shape("M216,1084V990A54,54 0 0 1 324,990V1084Z", "#8a5430", LINE + 1, 6, line("M236,940V1084M256,936V1084", "#6a3f26", 3)) \
        + sky("M272,938A54,54 0 0 1 323,990V1084H272Z", "#ffe9a0", "#ffb84a") + line("M271,936V1084", INK, 3) + sky("M196,1130L160,1180H380L344,1130Z", "#8a90c0", "#5a6296") + "".join(shape(box(190 - i * 18, 1076 + i * 22, 160 + i * 36, 24, 5), "#a4aedc", LINE, 4) for i in range(3)) + "".join(pine(x, y, s, "#24506a") for x, y, s in ((92, 1140, 1.4), (452, 1136, 1.4), (30, 1166, 2), (514, 1166, 2)))


def portal():
    rock = "M-196,0L-150,60L-96,74L-60,128L-14,170L26,116L70,108L116,62L160,50L196,0Z"
    island = lambda x, y, s: group(sky(rock, "#8a74c4", "#4a3a86") + clipped("".join(flat(path, c, a) for path, c, a in (("M-96,-4L-60,128L-96,74ZM20,-4L26,116L-14,170L-30,60Z", "#ffffff", .14), ("M116,-4L70,108L116,62L160,50L196,0ZM-60,20L-14,170L-60,128Z", "#1c1250", .35))), rock) + line(rock, INK, LINE / s)
                                   + shape("M-206,0Q-100,-40 0,-38T206,0Q196,20 170,12Q150,34 124,16Q100,38 70,18Q40,44 6,20Q-30,42 -60,18Q-96,38 -120,16Q-150,32 -170,12Q-198,20 -206,0Z", "#46b08c", LINE / s, 6) + flat(circle(-10, -14, 150, 12), "#a8f0c0", .45), (x, y), scale=s)
    return sky(ALL, "#160f48", "#43309a", "#3c5ac4", "#2f86c0", "#143c70") + soft(110, 170, 280, 220, "#c050d8", .45) + soft(470, 560, 260, 260, "#50a0ff", .35) + stars(41, 190, 1000) + "".join(cloud(x, y, s, "#7a8ae8", .5) for x, y, s in ((50, 640, 1.5), (490, 720, 1.7), (240, 930, 1.6), (480, 1080, 1.4), (60, 1100, 1.5))) + "".join(island(*p) for p in ((64, 262, .2), (474, 226, .24), (508, 404, .16), (40, 470, .15), (84, 950, .32), (448, 1010, .38))) \
        + island(270, 700, 1.2) + "".join(shape(box(150 + i * 18, 640 - i * 20, 240 - i * 36, 26, 5), "#8a94d0", LINE, 5) for i in range(3)) + ring(270, 430, 150, "#7480c0", "#3f86f4") + "".join(soft(x + 40, y + 50, 80, 70, "#9a7aff", .5) + group(THINGS["ascension_crystal"], (x, y), scale=.8) for x, y in ((60, 610), (400, 612)))


def arena():
    coats = ("#e8a08a", "#c97a8a", "#8aa8d0", "#e8c88a", "#a58ac0", "#f2dcc0", "#8ac0a0")
    heads = "".join(scattered(51 + row, 44, lambda d, row=row: (lambda x, c: flat(circle(x, 262 + row * 27 + 34 * math.sin(x / 172) + 12, 9, 10), c, .9) + flat(circle(x, 262 + row * 27 + 34 * math.sin(x / 172), 5.5), d.choice(("#f4cfa8", "#c08a68", "#8a5a44", "#ffe0c4"))))(d.uniform(0, 540), d.choice(coats))) for row in range(7))
    flags = "".join(line(f"M{x},{y}V{y - 62}", "#6a4a4a", 4) + shape(f"M{x + 2},{y - 60}q20,-10 42,4v26q-20,-14 -42,-4Z", c, 2.5, 3) for x, y, c in ((150, 221, "#f5b72e"), (230, 228, "#3f8ff2"), (310, 228, "#4cb84a"), (390, 221, "#9a57e6"), (470, 207, "#e8474d")))
    banner = "".join(flat(f"M{x + 5},496h54v92l-27,-20l-27,20Z", "#5a3424", .35) + shape(f"M{x},490h54v92l-27,-20l-27,20Z", ELEMENTS[c], 2.5, 5) + line(f"M{x - 4},490h62", "#7a4a34", 6) + emblem(c, x + 27, 522, 15) for x, c in ((30, "Red"), (120, "Blue"), (366, "Green"), (456, "Purple")))
    stones = "".join(line(f"M{x},{484 + row * 34 + 10 * math.sin(x / 172):.0f}v32", "#b08050", 2.5, .6) for row in range(5) for x in range(20 + row % 2 * 30, 560, 62)) + "".join(line(f"M0,{486 + row * 34}Q270,{506 + row * 34} 540,{486 + row * 34}", "#b08050", 2.5, .6) for row in range(5))
    gate = "M212,640V540A58,58 0 0 1 328,540V640Z"
    return sky(ALL, "#2f86e8", "#9ad6fc", "#fff0d0", "#fff0d0") + sun(110, 90, 36) + cloud(390, 80, 1.3) + cloud(150, 160, .8, alpha=.8) + cloud(510, 150, .9, alpha=.6) + flags + sky("M-20,180Q270,270 560,180V480H-20Z", "#c08a6a", "#8a5a50") + heads + sky("M-20,180Q270,270 560,180V480H-20Z", "#5a2a4a90", "#5a2a4a20", "#ffd8a000") + line("M-20,330Q270,396 560,330", "#e8bc88", 9) + line("M-20,336Q270,402 560,336", "#8a5a44", 3) \
        + sky("M-20,176Q270,266 560,176V222Q270,312 -20,222Z", "#f8dcae", "#d8a874") + "".join(flat(f"M{x},{218 + 24 * math.sin(x / 172):.0f}v-16a8,8 0 0 1 16,0v16Z", "#7a4a3e") for x in range(4, 540, 29)) + line("M-20,178Q270,268 560,178", "#fff0d0", 5) \
        + clipped(sky("M-20,460Q270,500 560,460V640H-20Z", "#ecc48c", "#c8945e") + stones, "M-20,460Q270,500 560,460V640H-20Z") + line("M-20,462Q270,502 560,462", "#fff0d0", 9) + line("M-20,469Q270,509 560,469", "#a87448", 3) + banner + line(gate, "#f4d4a0", 18) + flat(gate, "#33203a") + clipped(line("M236,480V640M260,480V640M284,480V640M308,480V640M210,550H330M210,590H330", "#8a92b4", 6), gate) + line(gate, "#5a3a44", 4) \
        + sky("M0,630Q270,586 540,630V1170H0Z", "#fbe0a6", "#ecc47c", "#b07a4a") + flat("M0,630Q270,586 540,630V650Q270,606 0,650Z", "#8a5430", .3) + soft(270, 800, 260, 110, "#fff6d0", .6) + line(circle(270, 830, 210, 74), "#fff6dc", 7, .75) + line(circle(270, 830, 184, 62), "#fff6dc", 3, .55) + scattered(57, 60, lambda d: line(f"M{d.randint(0, 520)},{d.randint(680, 1150)}h{d.randint(8, 24)}", "#b07f45", 3, .4))


def world_map():
    path = "M250,1150C330,1060 440,1010 390,900S140,820 150,720S400,690 410,600S180,500 180,420S380,360 370,250L290,196"
    dice = random.Random(61)
    road = [(250, 1150), (330, 1060), (395, 980), (390, 900), (300, 840), (190, 790), (150, 720), (230, 680), (350, 660), (410, 600), (330, 530), (220, 480), (180, 420), (260, 370), (350, 320), (370, 250), (290, 196)]
    free = lambda x, y, r: all((x - a) ** 2 + (y - b) ** 2 > r * r for a, b in road)

    def spread(count, x0, x1, y0, y1, gap, draw):
        """Draws things in rows from far to near. They don't touch each other or the road."""
        found = []
        for _ in range(count * 30):
            x, y = dice.uniform(x0, x1), dice.uniform(y0, y1)
            if len(found) < count and free(x, y - 10, 62) and all(abs(x - a) > gap or abs(y - b) > gap * .62 for a, b in found):
                found.append((x, y))
        return "".join(draw(round(x), round(y)) for x, y in sorted(found, key=lambda at: at[1]))
    house = lambda x, y: group(sky("M-12,0V-14H12V0Z", "#fff4dc", "#e0c49a") + line("M-12,0V-14H12V0Z", "#7a5a48", 2) + sky("M-17,-12L0,-28L17,-12Z", "#f08a6a", "#c84a48") + line("M-17,-12L0,-28L17,-12Z", "#7a3a3a", 2) + flat(box(-3, -9, 7, 9), "#7a4a34"), (x, y))
    peak = lambda x, y: (lambda w: group(sky(polygon((-w, 0), (0, -w * 1.5), (w, 0)), "#b0a8cc", "#d4cce0") + flat(polygon((0, -w * 1.5), (w, 0), (w * .1, 0), (-w * .1, -w * .7)), "#6a6294", .55) + flat(polygon((0, -w * 1.5), (-w * .36, -w * .96), (-w * .1, -w * 1.04), (w * .06, -w * .84), (w * .36, -w * .96)), "#ffffff") + line(polygon((-w, 0), (0, -w * 1.5), (w, 0)), "#5a5280", 2), (x, y)))(26 + (x * 7 + y) % 18)
    pool = lambda x, y: flat(circle(x, y, 30, 9), "#4aa0a8") + flat(circle(x, y - 2, 28, 7), "#8ae0dc") + line(f"M{x + 22},{y + 2}v-24M{x + 28},{y + 4}v-18", "#5a8a4a", 3) + flat(circle(x + 22, y - 22, 3, 7), "#8a4a34")
    rose = group(line(circle(0, 0, 26), "#a5733e", 3, .8) + flat(around(0, 0, 4, 38, 7), "#b8503e") + flat(around(0, 0, 4, 22, 6, start=-45), "#7a5a3a") + flat(circle(0, 0, 5), "#fbe6b4"), (74, 250))
    edge = sky(ALL, "#8a542a58", "#8a542a00", "#8a542a00", "#8a542a00", "#8a542a00", "#8a542a58") + sky(ALL, "#8a542a60", *["#8a542a00"] * 6, "#8a542a60", x=1, y=0)
    return sky(ALL, "#fbe8b8", "#f6dca0", "#e8dfa0", "#c4d890") + soft(270, 450, 330, 150, "#a89cc8", .7, .3) + soft(270, 740, 330, 150, "#6ab8a0", .7, .3) + soft(270, 1010, 340, 190, "#8ac05a", .7, .3) + line("M-10,604Q120,556 260,614T550,594", "#3a84b0", 36) + line("M-10,604Q120,556 260,614T550,594", "#6ac4e8", 30) + line("M-10,600Q120,552 260,610T550,590", "#d4f4ff", 3, .7) \
        + spread(16, 40, 500, 330, 545, 52, peak) + spread(12, 40, 490, 668, 830, 62, pool) + spread(34, 26, 514, 868, 1140, 34, lambda x, y: pine(x, y, .5, "#4a9a54") if x % 3 else tree(x, y, .46, "#76b848")) + spread(6, 60, 480, 220, 320, 50, house) \
        + line(path, "#8a5a3a", 27) + line(path, "#fdeec4", 20) + f'<path d="{path}" fill="none" stroke="#d0a060" stroke-width="4" stroke-dasharray="12 10" stroke-linecap="round"/>' + flat(circle(270, 194, 120, 20), "#8ab858") + far(castle(270, 190, .9, "#fff0dc", "#e0605e"), "#8a5a4a", .4) + rose + edge


def festival():
    burst = lambda x, y, r, c: "".join(line(f"M{x + r * .3 * math.cos(a / 2.55):.0f},{y + r * .3 * math.sin(a / 2.55):.0f}L{x + r * math.cos(a / 2.55):.0f},{y + r * math.sin(a / 2.55):.0f}", c, 4, .9) + flat(circle(round(x + r * 1.1 * math.cos(a / 2.55)), round(y + r * 1.1 * math.sin(a / 2.55)), 4), c) for a in range(16)) + soft(x, y, r, r, c, .4)
    # Returns y for a given x on the string that holds the pennants. It leaves room for titles above.
    hanging = lambda x: round(206 + 30 * abs(math.sin(x * math.pi / 270)))
    bulbs = "".join(soft(x, y, 16, 16, "#ffe08a", .8) + flat(circle(x, y, 5), "#fff6c8") for x in range(0, 550, 26) for y in (round(304 + 20 * math.sin(x / 86)),))
    pennants = line("M" + "L".join(f"{x},{hanging(x)}" for x in range(0, 541, 10)), INK, 4) + "".join(shape(polygon((x, hanging(x)), (x + 28, hanging(x + 28)), (x + 14, hanging(x + 14) + 36)), list(ELEMENTS.values())[x // 36 % 5], LINE, 2) for x in range(4, 540, 36))
    stage = shape("M34,850V930A236,70 0 0 0 506,930V850Z", "#b8404e", LINE + 1, 8) + shape(circle(270, 850, 236, 64), "#d9935a", LINE + 1, 6, "".join(line(f"M{x},780V920", "#a8683a", 3) for x in range(40, 520, 34))) + "".join(flat(circle(round(270 + 232 * math.cos(a / 7)), round(892 + 66 * math.sin(a / 7)), 6), "#fff0a8") for a in range(1, 22))
    return sky(ALL, "#241456", "#7a2f8a", "#e0708a", "#5a2a72", "#2a1648") + stars(71, 90, 400) + rays(270, 560, "#ffd08a", .12) + soft(270, 560, 260, 220, "#ffc07a", .6) + burst(52, 366, 62, "#ffc04a") + burst(300, 140, 36, "#ff7ab0") + burst(492, 372, 68, "#6ad8ff") + pennants + bulbs + haze(768, "#ffb08a", 120, .5) + far(tent(160, 770, .5, "#8a4a9a") + tent(392, 772, .56, "#8a4a9a"), "#c86a90") + hill(770, "#7a3a88", 8, rim=.25) + flat(circle(270, 950, 270, 50), "#1a0c30", .4) + tent(74, 808, 1.35, "#e0505a", "") + tent(470, 808, 1.35, "#3f7fd8", "") + stage + scattered(73, 80, lambda d: group(flat("M-4,-2H4V2H-4Z", d.choice(list(ELEMENTS.values()))), (d.uniform(0, 540), d.uniform(200, 1100)), d.randint(0, 180), 1.4))


def market():
    jars = ("elixir", "healing_potion", "brew", "energy_flask", "flask_of_fire", "paint_pot", "gems", "gold", "bomb", "lucky_clover")
    known = [name for name in jars if name in THINGS]
    shelf = lambda x, seed: flat(box(x - 8, 372, 176, 336, 4), "#2c1226") + "".join(
        sky(box(x - 8, y - 78, 176, 20), "#12061a90", "#12061a00") + "".join(group(THINGS[known[(i + row * 3 + seed) % len(known)]], (x + 4 + i * 39, y - 41), scale=.42) for i in range(4)) + sky(box(x - 10, y, 180, 13, 2), "#b0703e", "#7a4426") + flat(box(x - 10, y + 13, 180, 8), "#12061a", .4)
        for row, y in enumerate((450, 534, 618, 702))) + sky(box(x - 14, 364, 12, 350, 2), "#a8683a", "#7a4426") + sky(box(x + 162, 364, 12, 350, 2), "#a8683a", "#7a4426")
    cloth = "".join(sky(f"M270,-160L{x},330q{w / 2:g},34 {w},0Z", *((("#a8384e", "#d8586a") if i % 2 else ("#e0b884", "#ffe8bc")))) for w in (60,) for i, x in enumerate(range(-60, 600, 60)))
    lamps = "".join(line(f"M{x},0V{y}", "#3a2030", 4) + soft(x, y + 24, 130, 130, "#ffb84a", .7) + group(THINGS["lantern"], (x - 33, y - 10), scale=.66) for x, y in ((90, 240), (190, 160), (350, 160), (450, 240)))
    boards = "".join(line(f"M{270 + (x - 270) * .5},772L{270 + (x - 270) * 1.7},1170", "#22101e", 3, .6) for x in range(-120, 680, 62))
    curtain = "".join(sky(box(x, 300, 26, 400), "#7a2a44" if i % 2 else "#943850", "#3c1630") for i, x in enumerate(range(166, 374, 26)))
    return sky(ALL, "#6a2a48", "#4a1e38", "#3a1830", "#2a1430") + curtain + shelf(4, 0) + shelf(376, 5) + sky(box(0, 706, 540, 70), "#3a1a2c", "#2a1222") + cloth + sky(box(0, 300, 540, 90), "#12061a70", "#12061a00") + sky(box(0, 770, 540, 400), "#6a3a3c", "#2c1428") + boards + soft(270, 660, 220, 150, "#ffb45a", .35) + flat(circle(270, 778, 190, 18), "#12061a", .5) \
        + sky(box(116, 640, 308, 136, 6), "#c07a46", "#7a4426") + "".join(line(f"M{x},664V774", "#6a3a24", 3, .6) for x in range(150, 420, 42)) + line(box(116, 640, 308, 136, 6), INK, 3) + shape("M102,618H438V658H102Z", "#d8955a", LINE, 6) + shape("M190,636H350V702L310,686L270,710L230,686L190,702Z", "#8a45c0", LINE, 4) + flat(star(270, 668, 15), "#ffd65a") + group(THINGS["chest_4"], (128, 534), scale=.92) + group(THINGS["gold"], (246, 560), scale=.62) + group(THINGS["gems"], (330, 552), scale=.7) \
        + sky("M160,806H380L480,1180H60Z", "#c8405a", "#7a2440") + line("M174,818H366L458,1170M174,818L82,1170", "#f0b04a", 8) + flat(polygon((270, 880), (330, 950), (270, 1040), (210, 950)), "#f0b04a") + flat(polygon((270, 908), (304, 950), (270, 1004), (236, 950)), "#b03a50") + lamps


def night():
    return heaven("#0e1742", "#1e3478", "#3a5ca4", "#5a7ab8") + stars(81, 110, 500) + sun(150, 250, 42, "#cfdcff") + cloud(400, 190, 1.3, "#5a74b8", .6) + cloud(90, 390, 1.2, "#5a74b8", .45) + cloud(470, 420, 1, "#5a74b8", .35) + mountains(620, "#4a68a8", 5, "#a8bce8", 190) + haze(624, "#6a8ac8", 120, .6) + far(castle(380, 648, .8, "#4a64a4", "#34508c", "#ffd27a"), "#4a64a4", .7) + wood(628, "#34548c", 8, 54, 16, 14) + hill(630, "#24447a", 10, rim=.2) \
        + wood(700, "#1c3868", 12, 120, 34, 18) + hill(700, "#1a3260", 14, 1, rim=.15) + sky(box(0, 760, 540, 410), "#12244a00", "#0c1838", "#0a1430") + pine(16, 820, 2.2, "#122a50") + pine(528, 830, 2.3, "#122a50") + hill(802, "#10224a", 8, 2, rim=.12)


def standing_hero(name, number, color, kind, x, feet, size, turned_left=False):
    """A hero who stands at `x`, with his feet at the height `feet`."""
    figure = hero(name, number, color, kind)
    return group(mirrored(figure, 130) if turned_left else figure, (x - 130 * size, feet - 330 * size), scale=size)


def raised(scene, way, ground):
    """Moves a scene up, so that the things on its ground are in the upper half, which events show."""
    return flat(ALL, ground) + group(scene, (0, -way)) + sky(box(0, 1000 - way, 540, 200 + way), ground + "00", ground, ground)


def spirit_marsh():
    return marsh() + soft(270, 320, 200, 170, "#dff6ff", .55) + group(creature("cave_bat", 5, "Purple"), (24, 200), scale=.62) + group(creature("frost_wisp", 17, "Blue"), (152, 190), scale=1.18) \
        + group(creature("ash_imp", 4, "Blue"), (390, 310), scale=.56) + "".join(group(THINGS["lantern"], p, -8, .6) for p in ((6, 352), (470, 226)))


def hero_call():
    return raised(summon(), 336, "#1a1040") + standing_hero("lira", 104, "Green", "Healer", 112, 440, .66) + standing_hero("marrok", 108, "Yellow", "Attacker", 430, 440, .66, True) + standing_hero("odrun", 101, "Red", "Attacker", 270, 432, .84)


def star_gate():
    return raised(portal(), 262, "#16386a") + standing_hero("lira", 104, "Green", "Healer", 128, 452, .72) + standing_hero("ishka", 109, "Purple", "Mage", 412, 452, .72, True)


def candle_night():
    return raised(night(), 216, "#12244a") + soft(270, 330, 240, 170, "#ffcf7a", .45) + group(creature("grave_candle", 21, "Yellow"), (162, 204), scale=1.1) + group(creature("dusk_moth", 20, "Purple"), (22, 200), scale=.6) \
        + "".join(group(THINGS["moon_candle"], (x, y), scale=s) for x, y, s in ((26, 352, .9), (106, 380, .6), (424, 358, .85), (382, 390, .5)))


def first_lights():
    return raised(home("night"), 236, "#24505a") + group(creature("honey_bear", 18, "Yellow"), (168, 226), scale=1.05) + "".join(group(THINGS["festival_star"], p, 9, s) for p, s in (((40, 220), .7), ((432, 190), .8), ((236, 156), .4), ((390, 330), .5)))


def ways():
    """Pictures for the cards of the explore tab. They are high enough for tall phones. Other screens show
    less of the sky."""
    return {"way_tower": ((250, 500), group(tower(), (-50, -212), scale=.65) + flat(circle(176, 492, 84, 12), "#141032", .45) + group(creature("cinder_drake", 9, "Green"), (84, 318), scale=.88)),
            "way_portal": ((250, 212), group(portal(), (-24.5, -129), scale=.55)),
            "way_arena": ((250, 236), group(arena(), (-20, -158), scale=.54) + flat(circle(124, 230, 120, 12), "#6a3a28", .35) + standing_hero("odrun", 101, "Red", "Attacker", 74, 232, .52) + standing_hero("ishka", 109, "Purple", "Mage", 176, 232, .52, True)),
            "way_missions": ((514, 336), group(forest(), (0, -150)) + "".join(flat(circle(x, 312, 48, 8), "#2a6a20", .4) for x in (78, 190, 322, 438)) + standing_hero("marrok", 108, "Yellow", "Attacker", 78, 324, .72) + standing_hero("vessa", 102, "Red", "Mage", 190, 324, .72)
                             + standing_hero("ishka", 109, "Purple", "Mage", 438, 324, .72, True) + standing_hero("torvel", 103, "Green", "Tank", 322, 324, .72))}


def wheel_face():
    """Eight sectors of a prize wheel in a box of 500; the second, clockwise from the top, has the jackpot."""
    at = lambda degrees, r: (round(250 + r * math.sin(math.radians(degrees)), 1), round(250 - r * math.cos(math.radians(degrees)), 1))
    whole = ""
    for i, color in enumerate(("#8a55e0", "#f5b72e", "#3f8ff2", "#e0505a", "#8a55e0", "#4cb05a", "#3f8ff2", "#e0505a")):
        (ax, ay), (bx, by) = at(i * 45 - 22.5, 216), at(i * 45 + 22.5, 216)
        whole += shape(f"M250,250L{ax},{ay}A216,216 0 0 1 {bx},{by}Z", color, LINE + 1, 0, soft(*at(i * 45, 60), 120, 120, "#ffffff", .5 if i == 1 else .28))
    return whole


def wheel_rim():
    """The rim of the wheel, which doesn't turn with the face."""
    bulbs = "".join(shape(circle(round(250 + 228 * math.sin(i * math.pi / 12), 1), round(250 - 228 * math.cos(i * math.pi / 12), 1), 7), "#fffbe0" if i % 2 else "#ff8a6a", 2.5, 1) for i in range(24) if i)
    ring = lambda r, w, color: line(circle(250, 250, r), color, w)
    return ring(228, 38, INK) + ring(228, 30, "#e8952a") + ring(234, 14, "#ffc95a") + bulbs + shape(circle(250, 250, 44), GOLD, LINE + 1, 5) + shape(circle(250, 250, 31), "#5a2a9a", LINE, 3) + shape(star(250, 251, 21), "#ffd65a", LINE, 2) \
        + shape("M214,2H286L278,16Q262,32 250,58Q238,32 222,16Z", "#e8404a", LINE + 1, 5)


PLACES = {"home": lambda: home(), "forest": forest, "victory": victory, "marsh": marsh, "mountain": mountain, "coast": coast, "ashland": ashland, "kingdom": kingdom, "desert": desert,
          "summon": summon, "tower": tower, "portal": portal, "arena": arena, "map": world_map, "festival": festival, "market": market, "night": night,
          "spirit_marsh": spirit_marsh, "hero_call": hero_call, "star_gate": star_gate, "candle_night": candle_night, "first_lights": first_lights}


BESIDE = (1000, 1080)


def beside(is_right=False):
    """The camp at night, which a wide window shows beside the game, with a wall next to the game."""
    w, h = BESIDE
    wide = lambda content: group(content, scale=(w / 540, 1))
    lit = lambda x, y, r: soft(x, y, r, r, "#ffb84a", .5)
    trees = "".join(pine(x, 760 + x % 13 * 3, 1.5 + x % 5 * .16, "#16324e") for x in range(-10, 880, 62))
    heaven = scattered(34 + is_right, 130, lambda d: flat(circle(d.uniform(0, w), d.uniform(0, 520), d.choice((1.5, 2, 3))), "#ffffff", round(d.uniform(.3, .9), 2))) + scattered(37, 9, lambda d: sparkle(d.uniform(0, w), d.uniform(0, 420), d.uniform(8, 14)))
    if is_right:
        far, tents, hearth = ring(590, 500, 92, "#5a5a9a", "#7a6af0"), ((470, 920, 1.3, "#4a9c5e"), (760, 870, .95, "#e0a03a"), (140, 890, 1.1, "#e0505a")), (610, 960)
    else:
        heaven += sun(500, 200, 50, "#eef2ff")
        far, tents, hearth = castle(590, 660, 1.5, "#6a62a0", "#44366e", "#ffd27a"), ((440, 880, 1, "#e0505a"), (700, 930, 1.3, "#3f7fd8"), (130, 900, 1.2, "#8a55d8")), (530, 980)
    camp = "".join(lit(x, y - 40, 150 * s) + tent(x, y, s, c) for x, y, s, c in tents) + fire(*hearth, 1)
    front = "".join(pine(x, 1100, s, "#0e2038") for x, s in ((20, 3), (250, 2.2), (345, 1.6), (800, 2.3)))
    scene = sky(box(0, 0, w, h), "#10143c", "#28306e", "#5a4a92", "#a8608e") + heaven + "".join(cloud(x, y, s, "#8d9ae0", a) for x, y, s, a in ((150, 330, 1.5, .35), (690, 300, 1.5, .3), (330, 120, 1.4, .25))) \
        + wide(mountains(640, "#3a3f7e", 12 + is_right, "#a8b0e0", 230)) + far + wide(hill(650, "#24486a", 16)) + trees + wide(hill(800, "#1e4058", 14, 1) + grass(35, 830, 1060, "#14304a")) + camp + front
    stones = "".join(flat(box(850 + i % 2 * 52 + j * 104, y, 98, 42, 6), c, .5) for i, y in enumerate(range(34, h, 48)) for j, c in enumerate(("#8791c4", "#6f79ac")))
    wall = shape(box(876, -20, 160, h + 60), "#5f689c", 6, 0, stones + flat(box(876, -20, 26, h + 60), "#ffffff", .12) + flat(box(964, -20, 40, h + 60), "#141032", .45))
    ledges = "".join(shape(box(858, y, 180, 34, 8), "#8791c4", 5, 6) for y in (-8, 606, 1050))
    flag = shape("M886,112H990V452L938,410L886,452Z", "#7a45c8", 5, 8, line("M898,106V424L938,394L978,424V106", GOLD, 5)) + shape(star(938, 246, 34), "#ffd65a", 4, 4) + emblem("Green" if is_right else "Red", 938, 164, 19) + emblem("Yellow" if is_right else "Blue", 938, 326, 19) + limb("M874,110H1002", GOLD, 13, 4)
    lamp = soft(938, 760, 230, 230, "#ffb84a", .75) + line("M938,640V706", INK, 7) + group(THINGS["lantern"], (874, 690), scale=1.28)
    whole = scene + flat(box(0, 0, w, h), "#12123a", .34) + wall + ledges + flag + flat(box(856, 0, 144, h), "#12123a", .2) + lamp + flat(box(w - 5, 0, 5, h), INK)
    return mirrored(whole, w / 2) if is_right else whole


def devices(figure):
    """A hero who moves from a phone to a larger one."""
    def screen(x, y, width, height, turn, scale):
        inner = box(x + 9, y + 18, width - 18, height - 36, 6)
        middle = x + width / 2
        scene = flat(inner, "#8fd0ff") + flat(f"M{x},{y + height * .68}Q{middle},{y + height * .56} {x + width},{y + height * .68}V{y + height}H{x}Z", "#7cc95a") \
            + group(figure, (middle - 130 * scale, y + height * .8 - 300 * scale), scale=scale)
        return group(shape(box(x, y, width, height, 18), "#4d5988", 6, 5) + clipped(scene, inner) + line(inner, INK, 4) + flat(circle(middle, y + height - 9, 4), WHITE), turn=turn, around=(middle, y + height / 2))
    arrow = shape("M214,96H250V72L296,112L250,152V128H214Z", GOLD, 6, 4)
    return screen(58, 26, 118, 182, -8, .46) + arrow + screen(322, 14, 150, 206, 6, .57) + "".join(sparkle(*place) for place in ((206, 56, 13), (304, 178, 11), (30, 60, 9), (488, 40, 11)))


def icon(figure):
    """The game's icon, 256 x 256: a hero looks out of a tile."""
    tile = box(8, 8, 240, 240, 52)
    ground = sky(tile, light(ELEMENTS["Blue"], .35), ELEMENTS["Blue"], dark(ELEMENTS["Blue"], .45))
    rim = line(tile, INK, 14) + line(tile, GOLD, 6)
    return clipped(ground + group(rays(128, 120, "#ffffff", .16)) + soft(128, 120, 120, 120, "#ffffff", .45)
                   + group(figure, (-64, 2), scale=1.42), tile) + rim


SUMMON = (640, 256)


def summon_banner(color, busts, middle=484):
    """The banner of a summon: up to three heroes that it may bring, as large heads around `middle`, the last one in front.
    The left half has room for the summon's name."""
    w, h = SUMMON
    whole = sky(box(0, 0, w, h), dark(color, .5), color, light(color, .35), x=1, y=0) + group(rays(middle, 150, "#ffffff", .17), turn=5, around=(middle, 150)) + soft(middle, 150, 190, 150, "#ffffff", .55)
    whole += "".join(sparkle(middle + x, y, size) for x, y, size in (
        ((-176, 62, 12), (136, 40, 10), (150, 120, 7), (-196, 150, 7)) if middle > 400 else ((92, 50, 10), (-84, 214, 8), (104, 190, 7))))
    standing = {1: ((0, 1.5, -4),), 2: ((-74, 1.35, 16), (78, 1.35, 16)), 3: ((-110, 1.06, 58), (108, 1.06, 58), (0, 1.3, 26))}
    for (x, size, top), bust in zip(standing[len(busts)], busts):
        whole += group(bust, (middle + x - 130 * size, top), scale=size)
    return whole


def banner(color, figures, thing=None):
    """A wide picture with up to three figures in front of coloured rays."""
    w, h, middle = 600, 240, 300
    whole = sky(box(0, 0, w, h), light(color, .2), dark(color, .35), dark(color, .6)) + group(rays(middle, 130, "#ffffff", .12), (0, 0)) + scattered(91, 40, lambda d: flat(circle(d.uniform(0, w), d.uniform(0, h), d.uniform(1.5, 4)), "#ffffff", .6)) + soft(middle, 130, 260, 140, "#ffffff", .4)
    if thing:
        whole += group(THINGS[thing], (26, 66), scale=1.25) + group(THINGS[thing], (450, 66), scale=1.25)
    standing = {0: (), 1: ((0, 1.25),), 2: ((-65, 1.1), (75, 1.1)), 3: ((-120, 1), (120, 1), (0, 1.25))}
    for (x, size), figure in zip(standing[len(figures)], figures):
        whole += group(figure, (middle + x - 130 * size, 20 if size > 1.1 else 50), scale=size)
    return whole


SIGN = (220, 150)


def event_sign(color, thing=None, figure=None):
    """The picture of a small card on the home tab: a thing or a hero's head in front of rays."""
    w, h = SIGN
    whole = sky(box(0, 0, w, h), light(color, .3), color, dark(color, .35)) + group(rays(w / 2, h * .55, "#ffffff", .16)) + soft(w / 2, h * .55, 110, 84, "#ffffff", .6)
    if figure:
        whole += group(figure, (w / 2 - 130 * .98, 6), scale=.98)
    elif thing:
        whole += group(THINGS[thing], (w / 2 - 56, h / 2 - 56), scale=1.12)
    return whole + sparkle(28, 34, 10) + sparkle(190, 48, 8) + sparkle(184, 112, 6)


def page_land():
    """The silhouette of the camp at night, 540 x 300, at the bottom of lists on pages with little on them."""
    def layer(content, alpha):
        return group(content, alpha=alpha)
    tower = lambda x, y, w, h: box(x - w / 2, y - h, w, h + 4) + polygon((x - w * .72, y - h + 1), (x, y - h - w * 1.5), (x + w * .72, y - h + 1))
    hills = lambda y, bend, shift: "M-20,310L" + "L".join(f"{x},{y + bend * math.sin(x / 90 + shift):.1f}" for x in range(-20, 580, 20)) + "L560,310Z"
    tents = "".join(polygon((x - 62 * s, y), (x - 56 * s, y - 46 * s), (x, y - 116 * s), (x + 56 * s, y - 46 * s), (x + 62 * s, y)) + polygon((x, y - 112 * s), (x, y - 146 * s), (x + 26 * s, y - 136 * s), (x + 3 * s, y - 127 * s), (x + 3 * s, y - 112 * s)) for x, y, s in ((84, 262, 1), (470, 268, .9)))
    peaks = polygon((-20, 210), (60, 110), (120, 170), (200, 76), (290, 176), (330, 140), (400, 210))
    keep = "".join(tower(x, 196, w, h) for x, w, h in ((348, 18, 50), (374, 22, 82), (406, 28, 112), (438, 22, 86), (464, 18, 56))) + box(344, 160, 124, 40)
    tone = "#8fa4ff"
    return layer(flat(peaks, tone), .07) + layer(flat(keep, tone), .1) + layer(wood(214, tone, 3, 44, 15).replace(light(tone, .3), tone), .1) + layer(flat(hills(212, 8, 0), tone), .1) \
        + layer(flat(tents, tone), .12) + layer(flat(hills(258, 10, 2), tone), .09)


def page_sky():
    """The background of a full screen's title, 540 x 135."""
    clouds = "".join(cloud(x, y, size, "#ffb0b8", a) for x, y, size, a in ((60, 92, 1.1, .5), (214, 60, .8, .35), (330, 112, 1.2, .45), (500, 70, 1, .5)))
    return sky(box(0, 0, 540, 135), "#54449c", "#b0609c", "#f08c8c") + rays(250, 160, "#ffffff", .08) + soft(250, 150, 180, 90, "#ffd8a0", .6) + clouds + far(castle(250, 142, .5, "#a880c0", "#8058a8", "#ffe0a0"), "#a060a0", .8) + wood(140, "#8a4f90", 5, 26, 12)
