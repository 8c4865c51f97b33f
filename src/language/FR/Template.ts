/*
 * Supplies French texts for creating templates and editing their elements, attributes and nodes.
 * TEMPLATE_ERROR is worded as an instruction: it asks for the map to be saved first, rather than
 * only saying that the template can't be used.
 */
import type { LanguagePack } from '../LanguagePack'

export const Template: LanguagePack['Template'] = {
  COLLECTION_TEMPLATE_MANAGEMENT: 'Gestion des modèles',
  COLLECTION_TEMPLATE_CREATE: 'Créer un modèle',
  COLLECTION_TEMPLATE_NAME: 'Nom du modèle',
  ELEMENT_SETTINGS: "Paramètres de l'élément",
  ELEMENT_STORAGE: "Stockage de l'élément",
  ATTRIBUTE_SETTINGS: 'Paramètres des attributs',
  CURRENT_TEMPLATE: 'Modèle actuel',
  DEFAULT_TEMPLATE: 'Modèle par défaut',
  ELEMENT_NAME: "Nom de l'élément",
  ELEMENT_CODE: "Code de l'élément",
  CREATE_ROOT_NODE: 'Créer un nœud racine',
  CREATE_CHILD_NODE: 'Créer un nœud enfant',
  INSERT_NODE: 'Insérer un nœud',
  TEMPLATE_ERROR: "Enregistrez d'abord la carte pour utiliser le modèle",
}
