"""Draws the pictures of the sample game and packs bundles. The drawings are in the folder art:

  heroes.py, creatures.py  figures; a figure without an entry gets a look from its number and colour
  things.py                things and signs that come with the client; layouts name them, `_sprite: "gold"`
  places.py                backgrounds and banners
  offers.py                pictures on offers, besides the things that they sell

Tables refer to a picture or a bundle by its short name, "@place_arena". The folder bundles/NAME becomes
the bundle NAME, with the pictures that its layouts name.
"""

import concurrent.futures
import hashlib
import io
import json
import os
import pathlib
import re
import subprocess
import zipfile
import zlib

import music
import sounds
import voices
from art import board, creatures, figures, heroes, infographics, offers, places, things
from art.svg import ELEMENTS, circle, flat, group, page

HERE = pathlib.Path(__file__).parent

# Reduces a picture to 256 colours, which makes its file 65 % smaller. With more than half of the dithering, skies
# get dots; with none, they get bands. It must run on a single thread: with more, its result depends on their number,
# and it takes three times as much computing.
REDUCE_COLORS = ["pngquant", "--speed=4", "--quality=80-98", "--floyd=0.5", "--skip-if-larger", "--force"]
KEEPS_COLORS = (98, 99)  # pngquant's exit codes for pictures that stay as they are, since they would get larger or look worse


class Pictures:
    """Collects files, and the lists in which clients find them. `cache` keeps pictures from earlier builds."""

    def __init__(self, cache):
        self.cache = cache
        self.cache.mkdir(parents=True, exist_ok=True)
        # The drawings as SVG text. The following fields refer to them by index until draw() turns them into
        # pictures.
        self.drawings = []
        self.entries = []
        self.packed = {}
        self.files = {}
        self.list = []
        self.shipped = []

    def drawing(self, content, area, width):
        self.drawings.append(page(content, area, width))
        return len(self.drawings) - 1

    def add(self, short_name, drawing, file_id=None, quality=100, is_shipped=False):
        """Adds a picture that the game server sends."""
        return self.add_file(short_name, lambda drawn: drawn[drawing], ".png", file_id, quality, is_shipped)

    def add_bundle(self, short_name, files, file_id=None):
        """Adds a bundle. `files` has its contents by file name: texts, or indices of drawings."""
        def pack(drawn):
            packed = io.BytesIO()
            with zipfile.ZipFile(packed, "w") as bundle:
                for name, content in files.items():
                    entry = zipfile.ZipInfo(name)  # without a date, so that each build makes the same bundle
                    entry.compress_type = zipfile.ZIP_DEFLATED if isinstance(content, str) else zipfile.ZIP_STORED
                    bundle.writestr(entry, drawn[content] if isinstance(content, int) else content)
            return packed.getvalue()
        return self.add_file(short_name, pack, ".vantic3d", file_id)

    def add_file(self, short_name, make, ending, file_id=None, quality=100, is_shipped=False):
        file_id = file_id or 1000000 + zlib.crc32(short_name.encode())
        self.entries.append((file_id, short_name, make, ending, quality, is_shipped))
        return file_id

    def pack(self, name, drawing):
        """Adds a picture that comes with the client. Layouts refer to it by name."""
        self.packed[name] = drawing

    def draw(self):
        """Turns drawings into pictures, several at a time. Those in the cache aren't drawn again."""
        names = [hashlib.sha256(f"{REDUCE_COLORS}{text}".encode()).hexdigest()[:40] + ".png" for text in self.drawings]

        def draw_one(name, text):
            target = self.cache / name
            if not target.exists():
                fresh = target.with_suffix(f".{os.getpid()}")
                subprocess.run(["rsvg-convert", "-o", fresh], input=text.encode(), check=True)
                reduced = subprocess.run([*REDUCE_COLORS, "-o", fresh, fresh], env=os.environ | {"OMP_NUM_THREADS": "1"})
                if reduced.returncode not in (0, *KEEPS_COLORS):
                    reduced.check_returncode()
                fresh.replace(target)
            return target.read_bytes()
        with concurrent.futures.ThreadPoolExecutor(os.cpu_count()) as pool:
            wanted = dict(zip(names, self.drawings))
            drawn = dict(zip(wanted, pool.map(draw_one, wanted, wanted.values())))
        for old in self.cache.iterdir():
            if old.name not in drawn:
                old.unlink()
        drawn = [drawn[name] for name in names]
        self.packed = {name: drawn[drawing] for name, drawing in self.packed.items()}
        for file_id, short_name, make, ending, quality, is_shipped in self.entries:
            data = make(drawn)
            name = f"{short_name}_{hashlib.md5(data).hexdigest()}{ending}"
            self.files[name] = data
            self.list.append({"Id": file_id, "Name": name, "Quality": quality, "ShortName": short_name})
            if is_shipped:
                self.shipped.append({"Id": file_id, "Quality": quality, "FileName": name})

    def write(self, folder, packed):
        """Writes the folder for the server, and the files that come with the client."""
        shipped, named = packed / "bundles_included", packed / "pictures"
        for path in (folder, shipped, named):
            path.mkdir(parents=True, exist_ok=True)
        for name, data in self.files.items():
            (folder / name).write_bytes(data)
        (folder / "list.json").write_text(json.dumps(self.list, indent=1) + "\n")
        for name, data in self.packed.items():
            (named / f"{name}.png").write_bytes(data)
        for entry in self.shipped:
            (shipped / entry["FileName"].lower()).write_bytes(self.files[entry["FileName"]])
        (packed / "bundles_included.json").write_text(json.dumps(self.shipped, indent=1) + "\n")


LARGE_THINGS = {"chest_4": 384, "trophy": 256, "gift": 256}  # widths of large pictures, which popups show
# Currencies by the names that texts use: <sprite name="Gold">.
CURRENCIES_IN_TEXTS = {"Gems": "gems", "Gold": "gold", "Energy": "energy", "Elixir": "elixir", "Brew": "brew",
                       "AutoLootTicket": "auto_loot_ticket", "PvpReRollCurrency": "arena_medal",
                       # These are only used in prices.
                       "experience": "experience", "daily_token": "daily_token", "epic_token": "epic_token",
                       "elemental_token": "elemental_token", "portal_ticket": "portal_ticket", "arena_energy": "arena_energy"}


def grey(drawing):
    return f'<filter id="grey"><feColorMatrix type="saturate" values="0"/></filter><g filter="url(#grey)">{drawing}</g>'


def draw_heroes(pictures, table):
    found = {}
    for name, hero in table.items():
        parts = heroes.hero_parts(name, hero["Id"], hero["Color"], hero["Class"])
        found[name] = "".join(drawing for _, drawing in parts)
        portrait = pictures.drawing("".join(drawing for _, drawing in heroes.hero_parts(name, hero["Id"], hero["Color"], hero["Class"], True)), heroes.portrait_area(name, hero["Id"], hero["Class"]), 192)
        hero["AvatarFile"] = hero["PlayerAvatarFile"] = pictures.add(
            f"hero_{name}", portrait, 10000 + hero["Id"], is_shipped=name == "odrun")
        hero["BodyFile"] = add_figure(pictures, f"figure_{name}", figures.hero(parts, heroes.build_of(name, hero["Id"], hero["Class"])), 15000 + hero["Id"])
    return found


# Speakers of dialogues who aren't heroes: number of the file, colour and class.
SPEAKERS = {"brakka": (1, "Red", "Tank")}
# Pictures for the banners of single events, which say more than the picture for the event's type.
EVENT_SIGNS = {"lantern_night": "lantern", "longest_night": "moon_candle", "first_lights": "first_light"}
# The backgrounds of battles outside the campaign. All others take place in the forest.
BATTLEGROUNDS = {"PvP": "desert", "PvpDefence": "desert", "ExpeditionGold": "desert", "ExpeditionGem": "mountain", "ExpeditionElixir": "marsh",
                 "GhostTower": "marsh", "BossHunt": "mountain"}


def draw_speakers(pictures):
    for name, (number, color, hero_class) in SPEAKERS.items():
        parts = heroes.hero_parts(name, number, color, hero_class)
        add_figure(pictures, f"figure_{name}", figures.hero(parts, heroes.build_of(name, number, hero_class)), 18000 + number)


def add_figure(pictures, name, figure, file_id):
    sheet, (width, height), skeleton = figure
    return pictures.add_bundle(name, {f"{name}.skeleton": skeleton.replace("PAGE", f"{name}_page"),
                                      f"{name}_page.png": pictures.drawing(sheet, (0, 0, width, height), width)}, file_id)


def draw_enemies(pictures, table):
    for name, enemy in table.items():
        drawing = creatures.creature(name, enemy["Id"], enemy["Color"])
        enemy["AvatarFile"] = pictures.add(f"enemy_{name}", pictures.drawing(drawing, (-14, -14, 228, 214), 192), 40000 + enemy["Id"])
        is_still = name in ("barricade", "ice_block")
        enemy["BodyFile"] = add_figure(pictures, f"figure_{name}", figures.creature(drawing, is_still), 45000 + enemy["Id"])


def draw_places(pictures):
    for name, place in places.PLACES.items():
        drawing = place()
        short_name, file_id = ("ui__home__homebackground01", 30000) if name == "home" else (f"place_{name}", None)
        for quality, width in ((100, 540), (50, 270)):
            pictures.add(short_name, pictures.drawing(drawing, (0, 0, *places.SIZE), width), file_id, quality,
                         name == "home" and quality == 50)


def draw_icon(pictures, figure):
    pictures.pack("icon", pictures.drawing(places.icon(figure), (0, 0, 256, 256), 256))


def draw_beside(pictures):
    for name, is_right in (("beside_left", False), ("beside_right", True)):
        pictures.pack(name, pictures.drawing(places.beside(is_right), (0, 0, *places.BESIDE), places.BESIDE[0]))


def draw_start(pictures, figures_of):
    """Draws the first screen, before the server has sent anything, and figures for popups."""
    pictures.pack("start_place", pictures.drawing(places.home(), (0, 0, *places.SIZE), 540))
    shadows = "".join(flat(circle(x, y, width, 13), "#1f4a2a", .35) for x, y, width in ((117, 323, 78), (383, 323, 78), (250, 361, 96)))
    team = shadows + "".join(group(figures_of[name], place, scale=size) for name, place, size in
                             (("vessa", (0, 40), .9), ("torvel", (266, 40), .9), ("odrun", (100, 0), 1.15)))
    pictures.pack("start_team", pictures.drawing(team, (0, -40, 500, 420), 500))
    pictures.pack("sleeper", pictures.drawing(creatures.sleeper(), (0, 0, 200, 200), 360))
    patrons = group(figures_of["marrok"], (-8, 16), scale=.66) + group(figures_of["sul"], (98, 42), scale=.58)
    pictures.pack("pass_patrons", pictures.drawing(patrons, (0, 0, 250, 180), 500))
    neighbours = group(heroes.bust("lira", 104, "Green", "Healer"), (-64, 58), scale=1.06) + group(heroes.bust("wenna", 133, "Yellow", "Support"), (48, 58), scale=1.06)
    pictures.pack("neighbours", pictures.drawing(neighbours, (0, 0, 230, 300), 460))
    pictures.pack("devices", pictures.drawing(places.devices(figures_of["odrun"]), (0, 0, 510, 236), 510))
    pictures.pack("peeking", pictures.drawing(figures_of["pell"], (63, -16, 135, 126), 350))


def draw_pages(pictures):
    pictures.pack("page_land", pictures.drawing(places.page_land(), (0, 0, 540, 300), 540))
    pictures.pack("page_sky", pictures.drawing(places.page_sky(), (0, 0, 540, 135), 540))


def draw_wheel(pictures):
    for name, drawing in (("wheel_face", places.wheel_face()), ("wheel_rim", places.wheel_rim())):
        pictures.pack(name, pictures.drawing(drawing, (0, 0, 500, 500), 500))


def draw_ways(pictures):
    for name, ((width, height), drawing) in places.ways().items():
        pictures.pack(name, pictures.drawing(drawing, (0, 0, width, height), width * 2))


def draw_banners(pictures, tables, figures_of):
    """Draws banners. Summons show heroes that they may bring, events show their subject."""
    def draw_sign(name, color, thing=None, figure=None):
        sign = places.event_sign(color, thing, figure)
        return pictures.add(f"banner_{name}", pictures.drawing(sign, (0, 0, *places.SIGN), places.SIGN[0]))

    def draw_summon(name, color, who, middle=484):
        found = [(hero, tables["StaticHeroes"][hero]) for hero in who]
        found.sort(key=lambda each: not heroes.hides_neighbours(each[0], each[1]["Id"], each[1]["Class"]))
        banner = places.summon_banner(color, [heroes.bust(hero, row["Id"], row["Color"], row["Class"]) for hero, row in found], middle)
        return pictures.add(f"banner_{name}", pictures.drawing(banner, (0, 0, *places.SUMMON), 900))

    names = [name for name, hero in tables["StaticHeroes"].items() if hero.get("InCollection")]
    for number, (name, event) in enumerate(tables["StaticEvents"].items()):
        thing = EVENT_SIGNS.get(name) or {"Fight": "festival_star", "Spin": "wheel", "Summon": "summon", "BestScore": "trophy"}.get(event["Type"], "friends")
        event.setdefault("BannerId", draw_sign(name, list(ELEMENTS.values())[(number + 4) % 5], thing))
    tables["GameSettings"].setdefault("BeginnerOfferIcon", draw_sign("first_steps", "#f0a01f", figure=heroes.bust("ivo", 119, "Green", "Mage")))
    for month in json.loads((HERE / "server/HeroesOfTheMonth.json").read_text()):
        hero = month["Hero"].removeprefix("@")
        draw_summon(f"month_of_{hero}", "#f08a1f", [hero])
    for name, summon in tables["StaticSummons"].items():
        if summon["Type"] == "Daily":  # its layout has a button beside the hero, or two more heroes
            summon.setdefault("BannerFile", draw_summon(name, ELEMENTS["Blue"], ["bram"], 360))
            continue
        summon.setdefault("BannerFile", draw_summon(name, ELEMENTS["Purple"] if summon["Type"] == "Epic" else "#3a9a9a", names[summon["Id"] % 10::10][:3]))
        for element in ELEMENTS if summon["Type"] == "Elemental" else ():
            own = [hero for hero in names if tables["StaticHeroes"][hero]["Color"] == element]
            summon.setdefault(f"BannerFile{element}", draw_summon(f"{name}_{element.lower()}", ELEMENTS[element], own[:3]))


def draw_signs(pictures, tables, figures_of):
    """Draws things, skills and the statuses of fighters."""
    signs = {name: pictures.drawing(drawing, (-3, -3, 106, 106), 128) for name, drawing in things.THINGS.items()}
    signs |= {f"{name}_large": pictures.drawing(things.THINGS[name], (-3, -3, 106, 106), width) for name, width in LARGE_THINGS.items()}
    signs |= {name: pictures.drawing(drawing, (0, 0, 100, 100), 144) for name, drawing in board.TILES.items()}
    for name, drawing in signs.items():
        pictures.pack(name, drawing)
    for name, thing in CURRENCIES_IN_TEXTS.items():
        pictures.pack(name, signs[thing])
        pictures.pack(name + "Grey", pictures.drawing(grey(things.THINGS[thing]), (-3, -3, 106, 106), 128))
    for name, item in tables["StaticItems"].items():
        hero = name.removesuffix("_shard")
        drawing = (things.hero_shard(figures_of[hero], ELEMENTS[tables["StaticHeroes"][hero]["Color"]]) if name != hero and hero in figures_of
                   else things.thing(name, item["Type"]))
        item["File"] = pictures.add(f"item_{name}", pictures.drawing(drawing, (-3, -3, 106, 106), 128), 20000 + item["Id"])
        if item["Type"] == "BattleItem":
            effect = tables["StaticSkills"][item["SkillId"][1:]]["Effects"][0][1:]
            shown = infographics.infographic(effect, drawing, figures_of["odrun"])
            item["Infographic"] = pictures.add(f"infographic_{name}", pictures.drawing(shown, infographics.AREA, 512))
    for name, skill in tables["StaticSkills"].items():
        drawing = things.skill(*things.skill_look(name, skill))
        skill.setdefault("ImageFile", pictures.add(f"skill_{name}", pictures.drawing(drawing, (0, 0, 100, 100), 128)))
    for status in tables["StaticBattleStatusSettings"]:
        status.setdefault("ImageFileId", "@thing_" + things.status_look(status["StatusChangeHeroPropertyType"], status["StatusType"]))
    for hero_class in tables["StaticSettingsClassNames"]:
        hero_class.setdefault("IconFile", "@thing_" + hero_class["Class"].lower())
    for kind in tables["StaticSettingsLevelTypes"]:
        sign = {"Tower": "tower", "GhostTower": "ghost", "PvP": "arena", "PvpDefence": "defence", "Campaign": "map"}.get(kind["Type"], "attacker")
        kind.setdefault("IconFile", f"@thing_{sign}")


def send_named_signs(pictures, tables):
    """Adds the signs that tables name to the server's files, although all signs come with the client."""
    for name in sorted(set(re.findall(r"@thing_(\w+)", json.dumps(tables)))):
        pictures.add(f"thing_{name}", pictures.packed[name])


def add_combo_sounds(pictures, table):
    """Adds the sounds of combos. Each step sounds higher than the one before it."""
    for combo in table:
        step = combo["ComboId"]
        sound = sounds.bank([sounds.effect(f"combo/{step}", -20, 0, sounds.combo(step))])
        combo["SoundId"] = pictures.add_file(f"combo_{step}", lambda _, sound=sound: sound, ".bank")


def read_bundles():
    """Returns the layouts of each bundle by file name.

    variants.json describes bundles that differ from others only in a few texts."""
    bundles = {folder.name: {path.name: path.read_text(encoding="utf-8") for path in sorted(folder.glob("*.tree"))}
               for folder in sorted(path for path in (HERE / "bundles").glob("*") if path.is_dir())}
    variants = HERE / "bundles" / "variants.json"
    for name, variant in json.loads(variants.read_text(encoding="utf-8")).items() if variants.exists() else ():
        bundles[name] = dict(bundles[variant["Of"]])
        for old, new in variant["Replace"].items():
            if not any(old in text for text in bundles[name].values()):
                raise ValueError(f"{name}: {variant['Of']} has no text {old!r}")
            bundles[name] = {file: text.replace(old, new) for file, text in bundles[name].items()}
    return bundles


def add_bundles(pictures):
    """Adds all bundles, with the backgrounds that their layouts name. Every client has the signs already."""
    for bundle, files in read_bundles().items():
        named = set(re.findall(r'"place_(\w+)"', "".join(files.values())))
        pictures.add_bundle(bundle, files | {f"place_{name}.png": pictures.drawing(places.PLACES[name](), (0, 0, *places.SIZE), 540)
                                             for name in sorted(named)})


def draw_offers(pictures, tables, figures_of):
    """Draws offers. Their cards and miniatures are bundles. Chains have a seller, and a picture for the end."""
    heaps = sorted((offer["Rewards"][0]["Reward"]["Amount"], name) for name, offer in tables["StaticOffers"].items() if offer["Type"] == "Gem")
    for size in range(1, min(len(heaps), 6) + 1):
        pictures.add(f"offer_gems_{size}", pictures.drawing(offers.heap_of_gems(size), (-5, -15, 160, 130), 256))
    for name, offer in tables["StaticOffers"].items():
        free = "_free" if offer["Price"] == "P0" else ""
        look = {"Gem": f"offer_pack{free}", "FirstBuyGift": "offer_gift"}.get(offer["Type"], f"offer_link{free}" if "ChainId" in offer else f"offer_banner{free}")
        offer.setdefault("Image", f"@{look}")
        if offer["Type"] == "Gem":
            offer.setdefault("Icon", f"@offer_gems_{min(1 + [heap for _, heap in heaps].index(name), 6)}")
        else:
            offer.setdefault("Icon", "@offer_miniature")
    names = [name for name, hero in tables["StaticHeroes"].items() if hero.get("InCollection")]
    for number, (name, chain) in enumerate(tables["StaticOfferSections"].items()):
        seller, *others = names[number * 7 + 3:number * 7 + 6]
        chain.setdefault("HeaderFile", pictures.add(f"{name}_header", pictures.drawing(figures_of[seller], (5, -32, 250, 250), 304)))
        links = sum(offer.get("ChainId") == chain["ChainId"] for offer in tables["StaticOffers"].values())
        chain.setdefault("FinalImageFile", pictures.add(f"{name}_final", pictures.drawing(
            offers.final_picture([figures_of[hero] for hero in (*others, seller)[-links:]]), (0, 0, *offers.CHAIN), 600)))
        chain.setdefault("Layout", f"@offer_{name}")
        chain.setdefault("Icon", "@offer_miniature")


def draw(tables, cache):
    """Draws everything, and gives each row of the tables its pictures unless it names one."""
    pictures = Pictures(cache)
    figures_of = draw_heroes(pictures, tables["StaticHeroes"])
    draw_speakers(pictures)
    draw_enemies(pictures, tables["StaticEnemies"])
    draw_places(pictures)
    draw_beside(pictures)
    draw_icon(pictures, figures_of["odrun"])
    draw_start(pictures, figures_of)
    draw_pages(pictures)
    draw_wheel(pictures)
    draw_ways(pictures)
    draw_banners(pictures, tables, figures_of)
    draw_signs(pictures, tables, figures_of)
    add_bundles(pictures)
    add_combo_sounds(pictures, tables["StaticBattleComboSettings"])
    pictures.add_file("music_story", lambda _: music.bank("dialogue"), ".bank")  # the music of dialogues
    voices.add_voices(pictures, tables)
    voices.add_skill_sounds(pictures, tables)
    for league in tables["StaticPvpLeagues"].values():
        league.setdefault("HeaderId", f"@thing_league_{league['Id']}")
    draw_offers(pictures, tables, figures_of)
    for name, tier in tables["StaticLevelTiers"].items():
        tier.setdefault("Icon", "@thing_map")
    for level in tables["StaticLevels"]:
        # The regions of the campaign are named after their tiers.
        region = level.get("TierId", "").removeprefix("@").removesuffix("_tier") or BATTLEGROUNDS.get(level["Type"], "forest")
        level.setdefault("BackgroundFile", f"@battleground_{region}")
    send_named_signs(pictures, tables)
    pictures.draw()
    return pictures
